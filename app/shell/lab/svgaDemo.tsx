import { Picture } from "../../components/pictures/Picture";
import type { Page } from "../../core/navigation/PageStack";

/** The picture that teaches people to slide the videos away. */
export const svgaDemo = (): Page => ({
  draw: () => (
    <div style={{ display: "grid", placeItems: "center", height: "100%", background: "#333" }}>
      <Picture name="livingRoom/share_pan_guide" size={110} />
    </div>
  ),
});
