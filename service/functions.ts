import {
  create,
  type DescMessage,
  fromBinary,
  type MessageInitShape,
  type MessageShape,
  toBinary,
} from "@bufbuild/protobuf";
import { allFunctions, MeetingService, type ServerFunction } from "../protocol/catalogue";
import type { Connection } from "./Connection";
import type { Settings } from "./settings";

export interface Caller {
  connection: Connection;
  settings: Settings;
}

type Handler = (request: Uint8Array, caller: Caller) => Uint8Array;

/** What the service does for one server function: the request in, the fields of the response out. */
function answering<Request extends DescMessage, Response extends DescMessage>(
  { request, response }: ServerFunction<Request, Response>,
  answer: (request: MessageShape<Request>, caller: Caller) => MessageInitShape<Response>,
): Handler {
  return (bytes, caller) => toBinary(response, create(response, answer(fromBinary(request, bytes), caller)));
}

const handlers: Record<string, Handler> = {
  vmtgMtgmgrGetPresetDoc: answering(MeetingService.vmtgMtgmgrGetPresetDoc, () => ({
    rescode: 0,
    PresetDoc: JSON.stringify({ inviteMeeting: {}, inviteDownload: {}, WechatNum: "" }),
  })),
};

/** The answer's bytes, or nothing for a function that does not exist. */
export function answerFunction(name: string, request: Uint8Array, caller: Caller): Uint8Array | undefined {
  return allFunctions.has(name) ? handlers[name]?.(request, caller) : undefined;
}
