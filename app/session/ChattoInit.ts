import { PortixChatto } from "../bridges/chatto/PortixChatto";
import { KVConfig } from "../core/KVConfig";
import { KVLogger } from "../core/log/KVLogger";

const tag = "TAG_CHATTO";
let openFor: string | undefined;

/** Keeps the chat open for whoever is signed in. */
export const ChattoInit = {
  /** Forgets the message listeners of the user before. */
  async login(uid: string): Promise<void> {
    if (openFor && openFor !== uid) await ChattoInit.logout();
    PortixChatto.cleanAllCallback();
    // Calls keep their order, so nobody waits for this one.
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
