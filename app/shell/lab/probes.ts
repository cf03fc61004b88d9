import { pinyin } from "pinyin-pro";
import { buildFacts } from "../../../protocol/build";
import { maskedText } from "../../../protocol/maskedText";
import { hidePassword, readPassword } from "../../../protocol/meetingLink";
import { storedBook } from "../../addressbook/book/storedBook";
import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { PortixShare, ShareChannel, SharePlatform } from "../../bridges/PortixShare";
import { KVDialogUtils } from "../../components/readyDialogs/KVDialogUtils";
import { KVInputAlert } from "../../components/readyDialogs/KVInputAlert";
import { openDocument } from "../../components/web/openDocument";
import { CommonAlert } from "../../core/CommonAlert";
import { KVConfig } from "../../core/KVConfig";
import { KVToast } from "../../core/KVToast";
import { KVLogger } from "../../core/log/KVLogger";
import { openDoor } from "../../core/navigation/doors";
import { KVRouter } from "../../core/navigation/KVRouter";
import { KVPermissionUtil } from "../../core/phone/KVPermissionUtil";
import { LocalStorage } from "../../core/preferences/LocalStorage";
import { signedIn } from "../../core/signedIn";
import { KVLocale } from "../../core/texts/KVLocale";
import { SupportedLanguage } from "../../core/texts/SupportedLanguage";
import { KVMeetingJoinUtils } from "../../links/KVMeetingJoinUtils";
import { PrivacyAlertWidget } from "../../login/PrivacyAlertWidget";
import { siteOrigin } from "../../platform/address";
import { RoomRequestModel } from "../../requests/RoomRequestModel";
import { AppUpdate } from "../../session/AppUpdate";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { KVConfaConfigModel } from "../../session/remoteConfig/KVConfaConfigModel";
import { UConfigModel } from "../../session/remoteConfig/UConfigModel";
import { UserInfo } from "../../session/UserInfo";
import { UserModel } from "../../session/UserModel";

/** The page's state, which two of its rows use. */
export interface LabPage {
  inputText: string;
  setInputText: (text: string) => void;
  freeStorage: number | null;
  setFreeStorage: (megabytes: number) => void;
}

interface Probe {
  label: string | ((page: LabPage) => string);
  run: (page: LabPage) => unknown;
}

const print = (...facts: unknown[]) => console.info(...facts);
const camera = () => KVPermissionUtil.checkPermission("camera");

async function queryConfig(): Promise<void> {
  await KVConfaConfigModel.confaConfigModel.queryConfig();
  print("");
}

function switchEnvironment(): void {
  const isTest = KVConfig.isTest();
  CommonAlert.showAlert({
    title: "切换后将会【重启】【重登录】",
    leftButtonTitle: "取消",
    rightButtonTitle: "确定",
    async confirm() {
      await Promise.allSettled([LocalStorage.setBool("Kestova.Test.Envi", !isTest), storedBook.remove()]);
      UserModel.userModelStore.logout();
      // Gives the sign-out time to reach the disk and the service.
      setTimeout(() => location.reload(), 1000);
    },
  });
}

async function share(channel: ShareChannel): Promise<void> {
  const answer = await PortixShare.shareWithChanel({
    channel,
    title: "Share Title",
    subTitle: "Share subtitle",
    content: "content override here.",
    url: `${siteOrigin()}/download`,
    shareImagePaths: [`${siteOrigin()}/logo.png`],
  });
  print(answer);
  KVToast.show(answer.success ? "分享成功" : "分享失败");
}

function testLinkKey(): void {
  for (const [name, text] of Object.entries({ first: "123456", second: "9876543210" })) {
    const hidden = hidePassword(text, buildFacts.linkKey);
    KVLogger.logInfo(`encode ${name}: ${hidden}`);
    KVLogger.logInfo(` decode ${name}: ${readPassword(hidden, buildFacts.linkKey)}`);
  }
}

async function joinCopiedMeeting(): Promise<void> {
  const meetingId = KVMeetingJoinUtils.extractMeetingId("会议号：123456789，欢迎参加");
  if (!meetingId) return;
  const answer = await RoomRequestModel.reqMeetingMemberInfo({ meetingId });
  KVLogger.logInfo(`QueryMeetingMemberInfoRes : ${answer ? maskedText(answer) : null}, `);
  if (answer?.rescode === 0) await openDoor("joinMeeting", { meetingId, showMeetingIdInput: true });
}

function changeName(): void {
  KVDialogUtils.showModifyNick({
    defaultName: UserInfo.userInfo.nick,
    barrierDismissible: false,
    async onCheckNameIsValid(nick, dialog) {
      const { rescode, description } = await KVUserInfoPBModel.vmtgGrpmgrSetUserInfo({ nick });
      if (rescode === 0) dialog.remove();
      KVToast.show(rescode === 0 ? "修改成功" : description);
    },
  });
}

function sortNames(): void {
  const initials = (name: string) => pinyin(name, { pattern: "first", toneType: "none" }).replaceAll(" ", "");
  const names = ["会议", "白板", "Kestova", "聊天room", "成员"];
  print(names.sort((a, b) => (initials(a) < initials(b) ? -1 : 1)));
}

async function measureStorage({ setFreeStorage }: LabPage): Promise<void> {
  try {
    setFreeStorage(await KvLocalPlugin.getFreePhoneStorageInMB());
  } catch (error) {
    print(`e=${error}`);
  }
}

export const probes: readonly Probe[] = [
  { label: () => `环境:${KVConfig.isTest() ? "测试" : "生产"}(点击切换)`, run: switchEnvironment },
  { label: () => (KVConfaConfigModel.confaConfigModel.isLowDevice ? "低端机" : "非低端机"), run: queryConfig },
  { label: "Toast", run: () => KVToast.showInQueue("AAAAA01") },
  { label: "白板", run: () => {} },
  { label: () => `当前语言${KVLocale.of().locale}，点击切换`, run: SupportedLanguage.changeLanguage },
  { label: () => `uid: ${signedIn.uid}`, run: SupportedLanguage.changeLanguage },
  { label: "loading test", run: () => {} },
  { label: "permission test", run: camera },
  { label: "check update", run: () => AppUpdate.checkUpdate(1) },
  { label: "webview demo", run: () => openDocument(`${siteOrigin()}/licence`, "Sign_bad_network") },
  {
    label: ({ inputText }) => inputText,
    run: ({ setInputText }) => KVInputAlert.showInputDialog({ inputCallback: setInputText }),
  },
  { label: "qq 分享", run: () => share(ShareChannel.QQFriend) },
  { label: "钉钉 分享", run: () => share(ShareChannel.DingTalkFriend) },
  {
    label: "钉钉检测",
    run: async () => print(await PortixShare.checkShareCapability({ platform: SharePlatform.dingTalk })),
  },
  { label: "查询活动配置", run: () => UConfigModel.uConfigStore.request() },
  {
    label: "get value in appgroup",
    run: async () => {
      const value = await KvLocalPlugin.getLocalValue({ key: "test", appGroup: KVConfig.getIOSAppGroup() });
      KVToast.show(String(value));
    },
  },
  { label: "checkpermission", run: camera },
  { label: "test", run: PrivacyAlertWidget.showPrivacyAlert },
  { label: "XorBase64加密解密", run: testLinkKey },
  {
    label: "get iOS share path",
    run: async () => print(await KvLocalPlugin.getiOSSharePath({ appGroup: KVConfig.getIOSAppGroup() })),
  },
  { label: "stop iOS screen record", run: () => KvLocalPlugin.stopIOSScreenRecord() },
  { label: "Confa配置", run: queryConfig },
  {
    label: "在线列表",
    run: async () => KVRouter.push((await import("./emptyMemberList")).emptyMemberList()),
  },
  { label: "sort", run: sortNames },
  { label: "正则提取会议号", run: joinCopiedMeeting },
  { label: "modify name dialog", run: changeName },
  { label: "svga", run: async () => KVRouter.push((await import("./svgaDemo")).svgaDemo()) },
  { label: ({ freeStorage }) => `剩余存储空间:${freeStorage}`, run: measureStorage },
];
