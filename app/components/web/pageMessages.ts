import type { Value } from "../../../protocol/values";
import { asMap, asText, recordOf } from "../../bridges/wire/readers";
import { isIOS } from "../../platform/device/platformKind";

const readBindPhoneModel = recordOf({
  uid: asText,
  /** "0" for an account that the binding has made. */
  user_status: asText,
  /** What the social platform knows of the user. */
  thirdData: recordOf({ nickname: asText, avatar: asText }),
  /** Replaces the password for one sign-in. */
  credit: asText,
});
/** The data with which a sign-in continues after its phone number was bound. */
export type BindPhoneModel = ReturnType<typeof readBindPhoneModel>;

const readScore = recordOf({
  uid: asText,
  appid: asText,
  score: asText,
  type: asText,
  description: asText,
  time: asText,
  channelname: asText,
  typeOrigin: asText,
});

/** The user's rating of his last meeting. */
export type CoreDataModel = ReturnType<typeof coreModelFromJson>;

export function coreModelFromJson(message: string) {
  const { channelname: channelName, typeOrigin, ...score } = readScore(JSON.parse(message) as Value);
  return { ...score, channelName, typeOrigin };
}

/** The channel on which the page that binds a phone reports its success. */
export const thirdLoginChannel = () => (isIOS() ? "OlvyWKWebViewAPI" : "AndroidJSInterfaceV2");

const bindingNames = ["lgnBindMobileSuccess", "onOsBindMobileSuccess"];

/** The result of a binding, or undefined for other messages. */
export function bindPhoneModelFrom(message: string): BindPhoneModel | undefined {
  const { module, name, parameters } = asMap(JSON.parse(message) as Value);
  if (module !== "ui" || typeof parameters !== "string" || !bindingNames.includes(String(name))) return undefined;
  return readBindPhoneModel(JSON.parse(parameters) as Value);
}
