import { makeAutoObservable } from "mobx";
import { asList, asMap, asNumber, asText, recordOf } from "../../bridges/wire/readers";
import { KVConfig } from "../../core/KVConfig";
import { KVToast } from "../../core/KVToast";
import { KVLogger, unawaited } from "../../core/log/KVLogger";
import type { Page } from "../../core/navigation/PageStack";
import { NetUtil } from "../../core/phone/NetUtil";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { UserModel } from "../../session/UserModel";
import {
  type BindPhoneModel,
  bindPhoneModelFrom,
  type CoreDataModel,
  coreModelFromJson,
  thirdLoginChannel,
} from "./pageMessages";
import { type BridgeMethod, type PageListener, WebViewController } from "./WebViewController";

/** A button that the page puts into the app's bar. */
const readRightButton = recordOf({ buttonType: asNumber, text: asText, color: asText, callbackFunName: asText });
type RightButton = ReturnType<typeof readRightButton>;

export interface WebPageOptions extends Pick<Page, "isForm"> {
  url: string;
  /** Back button and title lie on the page, white, with a button of the page's own. */
  navibarHidden?: boolean;
  /** The meeting that the page asks about. */
  liveId?: string;
  /** The user leaves the page before he has finished there. */
  backPressCallBack?: () => void;
  /** The page has bound a phone number to a social account. */
  bindPhoneCallBack?: (bound: BindPhoneModel) => void;
  reportLiveCoreBack?: (score: CoreDataModel) => void;
  /** The page has nothing more to show. */
  endPageCallBack?: () => void;
}

/** How a web page closes itself and opens others. */
interface Surroundings {
  close(): void;
  open(url: string): void;
}

const tag = "WebView";

/** A web page that the app shows, and all that it may ask of the app. */
export class WebPage implements PageListener {
  title = "";
  isLoading = true;
  rightButton: RightButton | undefined;
  readonly namespaces: PageListener["namespaces"];
  readonly channels: PageListener["channels"];
  private controller: WebViewController | undefined;

  constructor(
    readonly options: WebPageOptions,
    around: Surroundings,
  ) {
    makeAutoObservable(this, {}, { name: "WebPage", deep: false });
    this.namespaces = { User: this.user(), UI: this.bar(), Platform: platform(around), Navi: { naviToPage } };
    this.channels = {
      Toaster: (message) => KVToast.show(message, { duration: 4, gravity: 0 }),
      [thirdLoginChannel()]: (text) => this.bound(text),
    };
    if (!NetUtil.hasNetwork()) KVToast.show(getLocale("Sign_bad_network"));
  }

  onCreated(viewId: number): void {
    this.controller = new WebViewController(viewId, this);
  }

  onPageFinished(): void {
    unawaited(this.readTitle(), tag);
  }

  /** Goes back to the page before, if the user followed a link here. */
  async goBack(): Promise<boolean> {
    if (!NetUtil.hasNetwork() || !(await this.controller?.canGoBack())) return false;
    await this.controller?.goBack();
    return true;
  }

  pressRightButton(): void {
    const name = this.rightButton?.callbackFunName;
    if (name && this.controller) unawaited(this.controller.callH5ByJSBridge(name), tag);
  }

  showTitle(title: string): void {
    this.title = title;
    this.isLoading = false;
  }

  showRightButton(button: RightButton | undefined): void {
    this.rightButton = button;
  }

  private async readTitle(): Promise<void> {
    this.showTitle((await this.controller?.evaluateJavascript("document.title")) ?? "");
  }

  private bound(message: string): void {
    const model = bindPhoneModelFrom(message);
    if (model) this.options.bindPhoneCallBack?.(model);
  }

  private user(): Record<string, BridgeMethod> {
    const { liveId = "", reportLiveCoreBack, endPageCallBack } = this.options;
    return {
      getAppId: (_, answer) => answer(KVConfig.getAppID()),
      getTicketType: (_, answer) => answer(0),
      getUid: (_, answer) => answer(signedIn.uid),
      getOTP: (_, answer) => unawaited(UserModel.userModelStore.opt.then(answer), tag),
      /** The page has changed the user's account. */
      complete(_, answer) {
        void KVUserInfoPBModel.vmtgGrpmgrGetUserinfo();
        answer("success");
      },
      getChannelName: (_, answer) => answer(liveId),
      sendUserReportData: (message) => reportLiveCoreBack?.(coreModelFromJson(message)),
      showEndPage: () => endPageCallBack?.(),
    };
  }

  private bar(): Record<string, BridgeMethod> {
    return {
      addRightButtons: (message, answer) => {
        const [first = null] = asList(asMap(JSON.parse(message)).data);
        this.showRightButton(first === null ? undefined : readRightButton(first));
        answer(message);
      },
    };
  }
}

function platform({ close, open }: Surroundings): Record<string, BridgeMethod> {
  return {
    closeWebview: close,
    openNewPage(url) {
      if (/^https?:\/\//i.test(url)) open(url);
      else KVLogger.logInfo("A page wanted to open what is no web address", tag);
    },
  };
}

const naviToPage: BridgeMethod = (message) => {
  if (asMap(JSON.parse(message)).pageName === "personalPage") KVToast.show("showPersonalPage Call");
};
