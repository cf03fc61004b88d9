import { observer } from "mobx-react-lite";
import { type MouseEvent, useState } from "react";
import { KVImageButton } from "../../../components/buttons/KVImageButton";
import { mayAct } from "../../../core/ClickUtil";
import { getLocale } from "../../../core/texts/KVLocale";
import { KVActionInvoker } from "../../actions/KVActionInvoker";
import { KVActionCmdGrantRequest } from "../../actions/memberCommands";
import { useRoomController } from "../../core/RoomProvider";
import type { OnlineUser } from "../../core/state/OnlineUser";

/** How long a row has stood still before its buttons take a tap, in milliseconds: the tap may be meant for another row. */
const settling = 300;

const devices = {
  camera: { type: 1, isRequesting: "isRequestingCamera", text: "Meet_Action_OpenCamera" },
  mic: { type: 0, isRequesting: "isRequestingMic", text: "Meet_Action_OpenMic" },
} as const;

/** With these the host lets a member have what he asks for. Everybody else only sees them. */
export function GrantButtons({ member, place }: { member: OnlineUser; place: number }) {
  const [stand, setStand] = useState(() => ({ place, since: performance.now() }));
  if (stand.place !== place) setStand({ place, since: performance.now() });
  return (
    <>
      <GrantButton member={member} device="camera" standsSince={stand.since} />
      <GrantButton member={member} device="mic" standsSince={stand.since} />
    </>
  );
}

interface GrantButtonProps {
  member: OnlineUser;
  device: keyof typeof devices;
  /** Since when its row has stood in its place, by `performance.now()`. */
  standsSince: number;
}

const GrantButton = observer(function GrantButton({ member, device, standsSince }: GrantButtonProps) {
  const room = useRoomController();
  const [isAsked, setAsked] = useState(false);
  const { type, isRequesting, text } = devices[device];
  const isEnabled = member[isRequesting] && room.dataModel.self.isHost;
  const grant = ({ timeStamp }: MouseEvent) => {
    if (isAsked || timeStamp - standsSince < settling || !mayAct({ offline: "Internet_is_not_work" })) return;
    setAsked(true);
    KVActionInvoker.invokeCmd(
      KVActionCmdGrantRequest(member, type, () => setAsked(false)),
      room,
    );
  };
  return (
    <KVImageButton
      normalImage={`livingRoom/agree_${device}${member[isRequesting] ? "" : "_disable"}`}
      pressedImage={`livingRoom/agree_${device}_press`}
      label={getLocale(text)}
      width={30}
      height={30}
      disabled={!isEnabled}
      onTap={grant}
    />
  );
});
