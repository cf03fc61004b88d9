import { makeAutoObservable, reaction, when } from "mobx";
import { getLocale, KVLocale } from "../core/texts/KVLocale";
import { ownDeviceStanding } from "./controls/ownDeviceStanding";
import type { CommonDataModel } from "./core/state/CommonDataModel";
import { type OnlineUser, standInName } from "./core/state/OnlineUser";

/** In milliseconds. The name of a new member comes a little later than he. */
const pause = 1000;

/** If there are more people, only their number is told. */
const mostNames = 3;

/**
 * Tells users of screen readers what the others see: who joins, leaves, shares or asks the host, and whether the user
 * can be heard.
 */
export class SpokenNews {
  text = "";
  /** How often there was something to tell. */
  count = 0;
  readonly stop: () => void;

  constructor(room: CommonDataModel) {
    makeAutoObservable(this, { stop: false }, { name: "SpokenNews", deep: false });
    let stopFollowing = () => {};
    const follow = () => {
      const first = namesOf(room.members.onlineList);
      const tell = (now: Facts, before: Facts) => this.tell(newsOf(now, before, first));
      stopFollowing = reaction(() => factsOf(room), tell, { delay: pause });
    };
    // Whoever is here before the user is no news.
    const stopWaiting = when(() => room.areMembersKnown, follow);
    this.stop = () => {
      stopWaiting();
      stopFollowing();
    };
  }

  private tell(news: readonly string[]): void {
    if (news.length === 0) return;
    this.text = news.join(". ");
    this.count += 1;
  }
}

/** By uid. */
type Names = ReadonlyMap<string, string>;

interface Facts {
  /** `undefined` while the user is asked about his devices, and without the right to speak: toasts tell him more. */
  isHeard: boolean | undefined;
  here: Names;
  asking: Names;
  sharer: OnlineUser | undefined;
}

function factsOf(room: CommonDataModel): Facts {
  const { isCameraAlertShowing, members, requests, share } = room;
  const microphone = ownDeviceStanding(room, "microphone");
  const isSwitch = !isCameraAlertShowing && (microphone === "on" || microphone === "off");
  return {
    isHeard: isSwitch ? microphone === "on" : undefined,
    here: namesOf(members.onlineList),
    asking: namesOf(members.self.isHost ? requests.requestingList : []),
    sharer: share.isSharing && !share.isSelfSharing ? members.getUser(share.shareUid) : undefined,
  };
}

const namesOf = (users: readonly OnlineUser[]): Names =>
  new Map(users.filter(({ isSelf }) => !isSelf).map(({ userId, userName }) => [userId, userName]));

/** The `first` members were here before the user. Their names load after them, and are no news. */
function newsOf(now: Facts, before: Facts, first: Names): string[] {
  const news: string[] = [];
  const { isHeard } = now;
  if (isHeard !== undefined && before.isHeard === !isHeard) {
    news.push(getLocale(isHeard ? "Control_heard" : "Control_unheard"));
  }
  const tell = (text: "Room_came" | "Room_gone" | "Room_applied", names: readonly string[]) => {
    if (names.length > 0) news.push(getLocale(text, inWords(names)));
  };
  const gone = onlyIn(before.here, now.here);
  tell("Room_came", onlyIn(now.here, before.here));
  // A guest who has followed a link names himself only when he is inside.
  const named = [...now.here].filter(([uid, name]) => {
    const former = before.here.get(uid);
    return former === standInName(uid) && former !== name && !first.has(uid);
  });
  if (named.length <= mostNames) {
    news.push(...named.map(([uid, name]) => `${standInName(uid)} ${getLocale("Room_named", name)}`));
  }
  tell("Room_gone", gone);
  tell("Room_applied", onlyIn(now.asking, before.asking));
  const { sharer } = now;
  const former = before.sharer;
  if (sharer && sharer.userId !== former?.userId) news.push(getLocale("Room_sharing", sharer.userName));
  // Whoever has left shares nothing.
  if (!sharer && former && !gone.includes(former.userName)) news.push(getLocale("Room_shared", former.userName));
  return news;
}

const onlyIn = (names: Names, others: Names) => [...names].filter(([uid]) => !others.has(uid)).map(([, name]) => name);

function inWords(names: readonly string[]): string {
  if (names.length > mostNames) return getLocale("Room_people", names.length);
  return new Intl.ListFormat(KVLocale.of().languageCode).format(names);
}
