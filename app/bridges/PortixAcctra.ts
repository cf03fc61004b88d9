import { isValueMap, type Value, type ValueMap } from "../../protocol/values";
import { answer, answerWith, codeWith } from "./wire/answers";
import { bridge } from "./wire/bridge";
import { type EventReaders, hearEvents, passOn } from "./wire/hearEvents";
import { id, optional, text } from "./wire/kinds";
import { Listeners } from "./wire/Listeners";
import {
  asFlag,
  asId,
  asMap,
  asNumber,
  asText,
  memberOf,
  noAnswer,
  orNone,
  type Reader,
  recordOf,
} from "./wire/readers";

export enum PortixThirdPartyPlatform {
  qq = 0,
  wechat = 1,
  apple = 10,
}

/** What a code is for. */
export enum UseType {
  login = 1,
  modifyPassword = 3,
  findPassword = 4,
}

export enum PortixAcctraUserGender {
  unknown = 0,
  female = 1,
  male = 2,
}

/** An account: its name, or its phone number. */
export type Account = string | { callCode: string; phoneNum: string };

const account = (given: Account) => (typeof given === "string" ? given : `00${given.callCode}${given.phoneNum}`);

const platforms = (infos: readonly { platform: PortixThirdPartyPlatform; platformInfo: ValueMap }[]) =>
  infos.map(({ platform, platformInfo }) => ({ [platform]: platformInfo }));

const asProfile = recordOf({
  isNewUser: asFlag,
  headerUrl: asText,
  nickName: asText,
  gender: (value) => memberOf(PortixAcctraUserGender, value) ?? PortixAcctraUserGender.unknown,
});
const asUser = (value: Value | undefined) => ({ uid: asId(asMap(value).uid), ...asProfile(value) });
export type PortixAcctraUser = ReturnType<typeof asUser>;

const signIn = codeWith(asUser);
const withoutError: Reader<{ success: boolean }> = Object.assign(
  (reply: Value | undefined) => ({ success: !asMap(reply).error }),
  { failed: () => ({ success: false }) },
);
const forCode = { useType: (type: UseType): number => type, dynCode: optional(text) };
const proven = { account, password: text, verifyCode: text, dynCode: optional(text) };

const operations = bridge(
  { channel: "portix_acctra" },
  {
    initAcctra: {
      method: "initAcctraWithParameters",
      args: {
        appId: text,
        platforms,
        appVersion: optional(text),
        region: optional(text),
        /** The number of digits in the codes that are sent. */
        codeLength: (digits: 4 | 6 = 6) => String(digits),
      },
      reply: withoutError,
    },

    smsLogin: {
      method: "smsLoginWithParameters",
      args: { callingCode: text, phoneNum: text, verificationCode: text },
      reply: signIn,
    },
    accountLogin: { args: { account, password: text, dynCode: optional(text) }, reply: answerWith(asUser) },
    /** Code -16: a phone number must be bound first, on the page whose address is the message. */
    thirdLogin: {
      method: "thirdLoginWithParameters",
      args: { platform: (platform: PortixThirdPartyPlatform): number => platform, extInfo: text },
      reply: signIn,
    },
    creditLogin: { args: { uid: id, credit: text }, reply: signIn },
    /** Signs in the user who signed in last on this device. */
    autoLogin: { method: "autoLoginWithParameters", reply: signIn },
    anonymousLogin: { args: { uid: id, token: text }, reply: answer },
    anonymousLogout: { args: { uid: id }, reply: noAnswer },
    logout: { method: "logoutWithParameters", reply: noAnswer },
    /** A one-time ticket that proves who the user is. */
    getOpt: {
      method: "getOptWithParameters",
      args: { appId: text },
      reply: (reply) => (isValueMap(reply) ? orNone(asText)(reply.opt) : undefined),
    },

    /** Sends the code for `smsLogin`. */
    getSms: {
      method: "getSmsWithParameters",
      args: { callingCode: text, phoneNum: text, useVoice: (voice = false) => voice },
      reply: codeWith(() => undefined),
    },
    getSmsByUseType: {
      method: "getSmsWithBusiType",
      args: { callingCode: text, phoneNum: text, smsType: () => 0, ...forCode },
      reply: answer,
    },
    getEmailVerifyCode: { args: { email: text, ...forCode }, reply: answer },
    verifySmsCode: { args: { callingCode: text, phoneNum: text, verifyCode: text, ...forCode }, reply: answer },
    verifyEmailCode: { args: { email: text, verifyCode: text, ...forCode }, reply: answer },
    registerAccount: { args: proven, reply: answer },
    modifyPasswordWithAccount: { args: proven, reply: answer },
  },
);

interface AccountListener {
  kickOff?(why: { code: number; description: string }): void;
  refreshToken?(): void;
  refreshMeetings?(): void;
}

const events: EventReaders<AccountListener> = {
  // A sign-out must be reported even if the event lacks these fields.
  kickOff: ({ code, description }) => [
    { code: orNone(asNumber)(code) ?? 0, description: orNone(asText)(description) ?? "" },
  ],
  refreshToken: () => [],
  refreshMeetings: () => [],
};

/** The only listener. Each of its methods is the callback that was set last. */
const listener: AccountListener = {};
const listeners = new Listeners<AccountListener>();
listeners.add(listener);

/** Signs users in and out. Passwords, codes and tokens are never logged. */
export const PortixAcctra = {
  ...operations,

  /** Call this first: it starts the events. */
  initAcctra(given: Parameters<typeof operations.initAcctra>[0]) {
    hearEvents({ events: "portix_acctra.event", argument: "portix_acctra", tag: "portix_acctra" }, (name, data) =>
      passOn(name, data, events, listeners),
    );
    return operations.initAcctra(given);
  },

  /** Called when the service signs the user out. Replaces the earlier callback. */
  addOnKickOffListener(heard: NonNullable<AccountListener["kickOff"]>): void {
    listener.kickOff = heard;
  },

  /** Called when a guest needs a new token. Replaces the earlier callback. */
  addAnonymousLoginTokenListener(heard: () => void): void {
    listener.refreshToken = heard;
  },

  /** Called when the user was invited, or a meeting in his lists has changed. Replaces the earlier callback. */
  addMeetingsListener(heard: () => void): void {
    listener.refreshMeetings = heard;
  },
};
