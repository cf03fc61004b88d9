import { StrictMode, useEffect, useState } from "react";
import { createRoot } from "react-dom/client";
import { MeetingService } from "../../protocol/catalogue";
import { AppLook } from "../components/look/AppLook";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import { PageStackView } from "../core/navigation/PageStackView";
import { onBackKey } from "../platform/backKey";
import { send } from "../requests/send";
import { hangDoors } from "./doors";

/** Draws the app into the page. */
export function startApp(root: HTMLElement): void {
  hangDoors();
  GlobalStatic.context.push({ draw: () => <FirstPage /> });
  onBackKey(() => GlobalStatic.context.back());
  createRoot(root).render(
    <StrictMode>
      <AppLook>
        <PageStackView stack={GlobalStatic.context} />
      </AppLook>
    </StrictMode>,
  );
}

function FirstPage() {
  const [state, setState] = useState("Connecting …");
  useEffect(() => {
    send(MeetingService.vmtgMtgmgrGetPresetDoc, {}).then(
      () => setState("The service answers"),
      () => setState("The service cannot be reached"),
    );
  }, []);
  return (
    <main>
      <h1>Kestova</h1>
      <p role="status">{state}</p>
    </main>
  );
}
