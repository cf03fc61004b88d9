import type { RoomFacts } from "../../core/navigation/doors";
import type { JoinMeetingSource } from "../../core/navigation/JoinMeetingSource";
import { KVMeetingReport } from "../../core/reports/KVMeetingReport";
import { KVMeetingRoomReport } from "../../core/reports/KVMeetingRoomReport";
import type { CommonDataModel } from "./state/CommonDataModel";

/** The numbers that the reports use for where the user came from. */
const reportedSources: { [Source in JoinMeetingSource]?: number } = {
  fromList: 1,
  fromRecord: 2,
  fromQuickStart: 3,
  fromJoinMeeting: 4,
};

/** Reports when the user joined a meeting, in which role, and how long he stayed. */
export class StayReport {
  private joinTimestamp: number | undefined;

  constructor(
    private readonly facts: RoomFacts,
    private readonly dataModel: CommonDataModel,
  ) {}

  hasLasted(seconds: number): boolean {
    return this.joinTimestamp !== undefined && Date.now() - this.joinTimestamp >= seconds * 1000;
  }

  joined(): void {
    this.joinTimestamp = Date.now();
    KVMeetingReport.reportInMeeting(...this.who());
    KVMeetingReport.reportJoinCallbackShow(1);
  }

  /**
   * Called when it is decided which devices start. While the user is still asked about the camera, it counts as open.
   */
  devicesSettled(): void {
    const { isCameraAlertShowing, userHardwareState } = this.dataModel;
    const { isMicOff, isCameraOff } = userHardwareState;
    KVMeetingRoomReport.reportMeetingRoomShow({
      isHost: this.dataModel.self.isHost,
      isCameraOpen: !isCameraOff || isCameraAlertShowing,
      isMicOpen: !isMicOff,
      meetingId: this.facts.meetingId,
    });
  }

  /** 1: the user left. 2: the meeting ended. Ignored if he never joined. */
  left(end: 1 | 2): void {
    if (this.joinTimestamp === undefined) return;
    const seconds = Math.trunc((Date.now() - this.joinTimestamp) / 1000);
    KVMeetingReport.reportLeaveRoomClick(...this.who(), seconds, end);
  }

  private who(): [role: 1 | 2, kind: 1 | 2, source: number, meetingId: string] {
    const { isHost, isOnlyAudioUser } = this.dataModel.self;
    const { source, meetingId } = this.facts;
    return [isHost ? 1 : 2, isOnlyAudioUser ? 2 : 1, (source && reportedSources[source]) ?? 0, meetingId];
  }
}
