import { PortixChatto } from "../bridges/chatto/PortixChatto";
import { KVConfig } from "../core/KVConfig";
import { KVLogger } from "../core/log/KVLogger";

const tag = "TAG_CHATTO";
let openFor: string | undefined;

/** Keeps the chat SDK connected for the signed-in user. */
export const ChattoInit = {
  /** Also removes the message listeners of the last user. */
  async login(uid: string): Promise<void> {
    if (openFor && openFor !== uid) await ChattoInit.logout();
    PortixChatto.cleanAllCallback();
    // Needs no await: the SDK gets the calls in order.
    PortixChatto.init({ appId: KVConfig.getAppID() });
    const { success, code } = await PortixChatto.open({ uid, region: "cn", token: "", tags: [] });
    if (success) openFor = uid;
    KVLogger.logInfo(`hasUidAndConnectChattoSDK, openRsp = ${code}, uid: ${uid}`, tag);
  },

  async logout(): Promise<void> {
    openFor = undefined;
    const { code } = await PortixChatto.close();
    KVLogger.logInfo(`closeRsp = ${code}`, tag);
  },
};
