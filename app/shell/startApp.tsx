import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { StrictMode, useEffect, useState } from "react";
import { createRoot } from "react-dom/client";
import { MeetingService } from "../../protocol/catalogue";
import { isValueMap } from "../../protocol/values";
import { AppLook } from "../components/look/AppLook";
import { GlobalStatic } from "../core/navigation/GlobalStatic";
import { PageStackView } from "../core/navigation/PageStackView";
import { onBackKey } from "../platform/backKey";
import { methodChannel } from "../platform/channels/channels";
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
    askPresetDoc().then(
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

async function askPresetDoc(): Promise<string> {
  const { name, server, request, response } = MeetingService.vmtgMtgmgrGetPresetDoc;
  const answer = await methodChannel("portix_service").invoke("sendRequestWithParameters", {
    mServerName: server,
    mFunctionName: name,
    mProtoType: "protobuf",
    mRequestData: toBinary(request, create(request)),
  });
  if (!isValueMap(answer) || !(answer.mResponseData instanceof Uint8Array)) throw new Error("No answer");
  return fromBinary(response, answer.mResponseData).PresetDoc;
}
