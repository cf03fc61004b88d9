import { reaction } from "mobx";
import { useEffect, useState } from "react";
import { getLocale } from "../core/texts/KVLocale";
import { ownDeviceStanding } from "./controls/ownDeviceStanding";
import { useRoomController } from "./core/RoomProvider";
import type { CommonDataModel } from "./core/state/CommonDataModel";
import styles from "./Room.module.css";

/** In milliseconds. The name of a new member comes a little later than he. */
const pause = 1000;

/** Tells screen readers who comes, leaves, asks the host or shares, and if the user can be heard. Others see it. */
export function RoomNews() {
  const { dataModel } = useRoomController();
  const [news, setNews] = useState("");
  useEffect(
    () =>
      reaction(
        () => factsOf(dataModel),
        (now, before) => now && before && setNews(newsOf(now, before)),
        { delay: pause },
      ),
    [dataModel],
  );
  return (
    <p aria-live="polite" className={styles.spoken}>
      {news}
    </p>
  );
}

type Names = Record<string, string>;

/** By uid, the names of those who are here, ask the host or share. `undefined` until the room is joined. */
function factsOf(dataModel: CommonDataModel) {
  const { isJoining, members, requests, share } = dataModel;
  if (isJoining) return undefined;
  const named = (users: readonly { userId: string; userName: string; isSelf: boolean }[]): Names =>
    Object.fromEntries(users.flatMap(({ userId, userName, isSelf }) => (isSelf ? [] : [[userId, userName]])));
  const sharer = share.isSharing && members.getUser(share.shareUid);
  return {
    isHeard: ownDeviceStanding(dataModel, "microphone") === "on",
    here: named(members.onlineList),
    asking: named(members.self.isHost ? requests.requestingList : []),
    sharing: named(sharer ? [sharer] : []),
  };
}

type Facts = NonNullable<ReturnType<typeof factsOf>>;

function newsOf(now: Facts, before: Facts): string {
  const added = (more: Names, less: Names) =>
    Object.keys(more)
      .filter((uid) => !(uid in less))
      .map((uid) => more[uid])
      .join(", ");
  const lines = [
    ["Room_came", added(now.here, before.here)],
    ["Room_gone", added(before.here, now.here)],
    ["Room_asking", added(now.asking, before.asking)],
    ["Room_sharing", added(now.sharing, before.sharing)],
    ["Room_shared", added(before.sharing, now.sharing)],
  ] as const;
  const own = now.isHeard === before.isHeard ? [] : [getLocale(now.isHeard ? "Control_heard" : "Control_unheard")];
  return [...own, ...lines.flatMap(([text, names]) => (names ? getLocale(text, names) : []))].join(". ");
}
