import { clone, create } from "@bufbuild/protobuf";
import { action, makeAutoObservable } from "mobx";
import {
  RequestType,
  type RoomTemplateInfo,
  RoomTemplateInfoFlag,
  RoomTemplateInfoSchema,
} from "../../protocol/generated/global_pb";
import { hasBits, withBits } from "../core/bits";
import { signedIn } from "../core/signedIn";
import { askOnce } from "../requests/askOnce";
import { toNothing } from "../requests/send";
import { KVUserInfoPBModel } from "./KVUserInfoPBModel";
import { SDKInitialize } from "./SDKInitialize";

const { TFMemberaudio, THostaudio, TFHostvideo, TFMembervideo } = RoomTemplateInfoFlag;

/** The switches of the forms, each with its bit. The bit is 0 while the switch is on. */
const switches = {
  isMuteOnJoin: TFMemberaudio,
  isCameraOffOnJoin: TFMembervideo,
  isHostAudioOff: THostaudio,
  isHostVideoOff: TFHostvideo,
};
type DeviceSwitch = keyof typeof switches;

interface RoomSettings extends Record<DeviceSwitch, boolean> {
  roomname: string;
  isOpenPassword: boolean;
  /** Keeps the typed text while `isOpenPassword` is off. */
  joinpasswd: string;
}

interface Asked {
  /** The room of a meeting. By default, the user's own room. */
  roomId?: string;
  /** The name for a room that has none. */
  defaultName?: () => string;
}

const ask = KVUserInfoPBModel.vmtgRoommgrQueryRoomTemplateInfo;

/** Right after the start, pages are already visible while the user is still being signed in. */
async function askForOwn() {
  if (signedIn.uid === "0") await SDKInitialize.settled();
  return ask(signedIn.uid, RequestType.UID);
}

/**
 * The initial settings of a meeting, for a form: the room's template with the user's changes on top. So he can change
 * settings before the template has arrived.
 */
export class RoomTemplate {
  /** Until the template has arrived, all devices are on and there is no password. */
  private template = create(RoomTemplateInfoSchema, {
    roomTemplateStatus: TFMemberaudio | THostaudio | TFHostvideo | TFMembervideo,
  });
  private changes: Partial<RoomSettings> = {};
  /** Gets the template once; after a failure, the next call tries again. Resolves to the failure's text. */
  readonly load: () => Promise<string | undefined>;

  constructor({ roomId, defaultName = () => "" }: Asked = {}) {
    makeAutoObservable(this, {}, { name: "RoomTemplate", deep: false });
    this.load = askOnce(
      () => (roomId ? ask(roomId, RequestType.RoomID) : askForOwn()).catch(toNothing),
      action(({ templateInfo }) => {
        if (!templateInfo) return;
        templateInfo.roomname ||= defaultName();
        this.template = templateInfo;
      }),
    );
  }

  get settings(): RoomSettings {
    const { roomname, joinpasswd, roomTemplateStatus } = this.template;
    const isOff = (device: DeviceSwitch) => !hasBits(roomTemplateStatus, switches[device]);
    return {
      roomname,
      joinpasswd,
      isOpenPassword: joinpasswd !== "",
      isMuteOnJoin: isOff("isMuteOnJoin"),
      isCameraOffOnJoin: isOff("isCameraOffOnJoin"),
      isHostAudioOff: isOff("isHostAudioOff"),
      isHostVideoOff: isOff("isHostVideoOff"),
      ...this.changes,
    };
  }

  change(changes: Partial<RoomSettings>): void {
    this.changes = { ...this.changes, ...changes };
  }

  /** The template with the user's changes. Fields that the form does not show are sent back unchanged. */
  toSend(): RoomTemplateInfo {
    const { settings } = this;
    const template = clone(RoomTemplateInfoSchema, this.template);
    template.roomname = settings.roomname;
    template.joinpasswd = settings.isOpenPassword ? settings.joinpasswd : "";
    for (const [name, device] of Object.entries(switches)) {
      const isOn = !settings[name as DeviceSwitch];
      template.roomTemplateStatus = withBits(template.roomTemplateStatus, device, isOn);
    }
    return template;
  }
}
