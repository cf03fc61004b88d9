import { type ComponentType, useEffect, useState } from "react";
import { KVStatusButton } from "../../components/buttons/KVStatusButton";
import { FadingCircle } from "../../components/motion/FadingCircle";
import { KVLogger } from "../../core/log/KVLogger";
import { getLocale } from "../../core/texts/KVLocale";
import type { WhiteBoardProps } from "./BoardView";
import styles from "./WhiteBoardWidget.module.css";

/** The board's insides, once they are loaded: nobody waits for them on the way into a meeting. */
let loaded: ComponentType<WhiteBoardProps> | undefined;

const pauseAfterFailure = 2_000;

/** The whiteboard over the whole room. */
export function WhiteBoardWidget(props: WhiteBoardProps) {
  const View = useInsides();
  if (View) return <View {...props} />;
  return (
    <div className={styles.board}>
      <div role="status" aria-label={getLocale("Loading")} className={styles.loading}>
        <FadingCircle size={36} color="var(--white_80)" />
      </div>
      <KVStatusButton
        className={styles.leave}
        picture="livingRoom/navbar_close"
        label={getLocale("Meeting_exit")}
        width={30}
        height={30}
        onTap={props.onCloseMeeting}
      />
    </div>
  );
}

/** Does not give up: the network may be back in a moment. */
function useInsides(): typeof loaded {
  const [View, setView] = useState(() => loaded);
  useEffect(() => {
    if (loaded) return;
    let timer: ReturnType<typeof setTimeout>;
    const load = () =>
      import("./BoardView").then(
        ({ BoardView }) => {
          loaded = BoardView;
          setView(() => BoardView);
        },
        (error) => {
          KVLogger.logError(`The whiteboard is not loaded: ${error}`, "TWhiteBoard");
          timer = setTimeout(load, pauseAfterFailure);
        },
      );
    void load();
    return () => clearTimeout(timer);
  }, []);
  return View;
}
