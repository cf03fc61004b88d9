import { Picture } from "../../components/pictures/Picture";
import type { Page } from "../../core/navigation/PageStack";

/** The animation that shows users how to swipe the videos away. */
export const svgaDemo = (): Page => ({
  draw: () => (
    <div style={{ display: "grid", placeItems: "center", height: "100%", background: "#333" }}>
      <Picture name="livingRoom/share_pan_guide" size={110} />
    </div>
  ),
});
