import { observer } from "mobx-react-lite";
import { type MouseEvent, useState } from "react";
import { KVImageButton } from "../../../components/buttons/KVImageButton";
import { mayAct } from "../../../core/ClickUtil";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVActionCmdGrantRequest } from "../../actions/memberCommands";
import { useRoomController } from "../../core/RoomProvider";
import type { Device } from "../../core/state/Device";
import type { OnlineUser } from "../../core/state/OnlineUser";

/** Taps are ignored for this time after a row has moved, in milliseconds: they may be meant for another row. */
const settling = 300;

const looks = {
  camera: { picture: "livingRoom/agree_camera", text: "Meet_Action_OpenCamera" },
  microphone: { picture: "livingRoom/agree_mic", text: "Meet_Action_OpenMic" },
} as const;

/** The host's buttons for granting a member's requests. For all others they are disabled. */
export function GrantButtons({ member, place }: { member: OnlineUser; place: number }) {
  const [stand, setStand] = useState(() => ({ place, since: performance.now() }));
  if (stand.place !== place) setStand({ place, since: performance.now() });
  return (
    <>
      <GrantButton member={member} device="camera" standsSince={stand.since} />
      <GrantButton member={member} device="microphone" standsSince={stand.since} />
    </>
  );
}

interface GrantButtonProps {
  member: OnlineUser;
  device: Device;
  /** When its row last moved, by `performance.now()`. */
  standsSince: number;
}

const GrantButton = observer(function GrantButton({ member, device, standsSince }: GrantButtonProps) {
  const room = useRoomController();
  const [isAsked, setAsked] = useState(false);
  const { picture, text } = looks[device];
  const isRequesting = member.asksFor(device);
  const isEnabled = isRequesting && room.dataModel.self.isHost;
  const grant = ({ timeStamp }: MouseEvent) => {
    if (isAsked || timeStamp - standsSince < settling || !mayAct({ offline: "Internet_is_not_work" })) return;
    setAsked(true);
    KVActionInvoker.invokeCmd(
      KVActionCmdGrantRequest(member, device, () => setAsked(false)),
      room,
    );
  };
  return (
    <KVImageButton
      normalImage={`${picture}${isRequesting ? "" : "_disable"}`}
      pressedImage={`${picture}_press`}
      label={getLocale(text)}
      description={member.userName}
      width={30}
      height={30}
      disabled={!isEnabled}
      onTap={grant}
    />
  );
});
