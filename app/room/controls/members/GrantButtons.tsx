import { observer } from "mobx-react-lite";
import { useState } from "react";
import { KVImageButton } from "../../../components/buttons/KVImageButton";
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
  const hasSettled = () => performance.now() - stand.since >= settling;
  return (
    <>
      <GrantButton member={member} device="camera" hasSettled={hasSettled} />
      <GrantButton member={member} device="mic" hasSettled={hasSettled} />
    </>
  );
}

interface GrantButtonProps {
  member: OnlineUser;
  device: keyof typeof devices;
  hasSettled: () => boolean;
}

const GrantButton = observer(function GrantButton({ member, device, hasSettled }: GrantButtonProps) {
  const room = useRoomController();
  const [isAsked, setAsked] = useState(false);
  const { type, isRequesting, text } = devices[device];
  const isEnabled = member[isRequesting] && room.dataModel.self.isHost;
  const grant = () => {
    if (isAsked || !hasSettled()) return;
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
