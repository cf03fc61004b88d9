import {
  create,
  type DescMessage,
  fromBinary,
  type MessageInitShape,
  type MessageShape,
  toBinary,
} from "@bufbuild/protobuf";
import type { EnvelopeField, ServerFunction } from "../../protocol/catalogue";
import { PortixServiceError } from "../bridges/PortixService";
import { KVLogger } from "../core/log/KVLogger";
import { signedIn } from "../core/signedIn";
import { getLocale } from "../core/texts/KVLocale";
import { BasePbRequest, getDefaultHeader } from "./BasePbRequest";
import { KVCodeConvertMsgHelper } from "./KVCodeConvertMsgHelper";

const envelope: Record<EnvelopeField, () => unknown> = {
  context: () => "",
  hdr: getDefaultHeader,
  uid: () => signedIn.uid,
};

/**
 * Calls a server function. Only result code 0 is a success. The answer's text is replaced by the result code's text in
 * the user's language. Rejects with a `PortixServiceError` if no answer came; to avoid that, add `.catch(toNothing)` or
 * `.catch(toRefusal(…))`.
 */
export async function send<Request extends DescMessage, Response extends DescMessage>(
  called: ServerFunction<Request, Response>,
  fields: MessageInitShape<Request>,
  businessContext?: string,
): Promise<MessageShape<Response>> {
  const filledIn = Object.fromEntries(called.envelope.map((field) => [field, envelope[field]()]));
  const request = create(called.request, { ...filledIn, ...fields });
  const bytes = await BasePbRequest.request(called, toBinary(called.request, request), businessContext);
  return readAnswer(called.response, bytes);
}

/** Turns a missing answer into undefined. */
export function toNothing(error: unknown): undefined {
  if (!(error instanceof PortixServiceError)) throw error;
}

/** Turns a missing answer into one with the failure's code and a text for the user. The log has the SDK's own text. */
export function toRefusal<Response extends DescMessage>({ response }: ServerFunction<DescMessage, Response>) {
  return (error: unknown): MessageShape<Response> => {
    if (!(error instanceof PortixServiceError)) throw error;
    return answerWith(response, create(response), error.code, getLocale("Sign_bad_network"));
  };
}

function readAnswer<Response extends DescMessage>(response: Response, bytes: Uint8Array): MessageShape<Response> {
  let answer: MessageShape<Response>;
  try {
    answer = fromBinary(response, bytes);
  } catch (error) {
    KVLogger.logError(`Unreadable ${response.name}: ${error}`, "BasePbRequest");
    throw new PortixServiceError("The answer cannot be read");
  }
  const { rescode, description, errMsg } = answer as unknown as {
    rescode: number;
    description?: string;
    errMsg?: string;
  };
  return answerWith(
    response,
    answer,
    rescode,
    KVCodeConvertMsgHelper.codeToMessage(rescode, description ?? errMsg ?? ""),
  );
}

/** The whiteboard's answers have their text in `errMsg`, all others in `description`. */
function answerWith<Answer>(response: DescMessage, answer: Answer, rescode: number, text: string): Answer {
  return Object.assign(answer as object, {
    rescode,
    ["errMsg" in response.field ? "errMsg" : "description"]: text,
  }) as Answer;
}
