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

/** The switches of the forms, each with the device whose bit is clear while it is on. */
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
  /** Stays as it was typed while `isOpenPassword` is off. */
  joinpasswd: string;
}

interface Asked {
  /** A meeting's room. Without one it is the user's own. */
  roomId?: string;
  /** For a room without a name. */
  defaultName?: () => string;
}

const ask = KVUserInfoPBModel.vmtgRoommgrQueryRoomTemplateInfo;

/** Right after a start the app shows its pages while it still signs the user in. */
async function askForOwn() {
  if (signedIn.uid === "0") await SDKInitialize.settled();
  return ask(signedIn.uid, RequestType.UID);
}

/**
 * What a meeting begins with, as a form shows it: the room's template, but for what the user has changed. So he can
 * change things before the template has come.
 */
export class RoomTemplate {
  /** Until the template has come, everything is on and open. */
  private template = create(RoomTemplateInfoSchema, {
    roomTemplateStatus: TFMemberaudio | THostaudio | TFHostvideo | TFMembervideo,
  });
  private changes: Partial<RoomSettings> = {};
  /** Asks for the template until it has come. Gives the text of a failure. */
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

  /** The template with the changes. What the form does not show goes back as it came. */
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
