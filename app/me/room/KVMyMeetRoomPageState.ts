/*
 * Loads the user's room template, lets a page edit it and saves it. A save passes several checks
 * in turn, and each one that fails ends it with the page still open. Only the server's rescode 0
 * closes the page.
 */
import { makeAutoObservable } from "mobx";
import { RequestType } from "../../../protocol/generated/global_pb";
import { mayAct } from "../../core/ClickUtil";
import { KVToast } from "../../core/KVToast";
import type { PushedPage } from "../../core/navigation/PageStack";
import { OneAtATime } from "../../core/OneAtATime";
import { signedIn } from "../../core/signedIn";
import { getLocale } from "../../core/texts/KVLocale";
import { toNothing } from "../../requests/send";
import { KVUserInfoPBModel } from "../../session/KVUserInfoPBModel";
import { RoomTemplate } from "../../session/roomTemplate";
import { UserInfo } from "../../session/UserInfo";

/** The initial settings of the user's own meetings. */
export class KVMyMeetRoomPageState {
  /**
   * A function, so the nickname and language are read when the name is needed.
   */
  readonly room = new RoomTemplate({ defaultName: () => UserInfo.userInfo.nick + getLocale("Meeting_room") });
  readonly saving = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { name: "KVMyMeetRoomPageState", deep: false });
    void this.load();
  }

  /** Returns whether the template has been loaded. If not, the user has been told why. */
  private async load(): Promise<boolean> {
    const failure = await this.room.load();
    if (failure) KVToast.show(failure);
    return !failure;
  }

  save(page: PushedPage): Promise<void> {
    return this.saving.run(async () => {
      // Loading is awaited again because the load begun on opening may have failed or may still be
      // running. Without a loaded template, the fields that the page does not show could not be
      // sent back unchanged.
      if (!mayAct({ offline: "Sign_bad_network" }) || !(await this.load())) return;
      const template = this.room.toSend();
      if (!template.roomname) {
        KVToast.show(getLocale("Meeting_input_meetingname"));
        return;
      }
      const { UID } = RequestType;
      const saving = KVUserInfoPBModel.vmtgRoommgrSetRoomTemplateInfo(signedIn.uid, UID, template);
      // A failed request may leave no answer; it then gets the network text below, like a refusal
      // without a description.
      const answer = await saving.catch(toNothing);
      if (answer?.rescode === 0) page.remove();
      else KVToast.show(answer?.description || getLocale("Sign_bad_network"));
    });
  }
}
