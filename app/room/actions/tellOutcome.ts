import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import type { RoomController } from "../core/RoomController";

/**
 * Answers whether the servers did what they were asked, and tells the user, unless he has left meanwhile. On a slow line
 * he sees that it is under way, and can go on: nobody waits for others before he mutes himself.
 */
export async function tellOutcome(
  { exit }: RoomController,
  asked: Promise<{ rescode: number; description: string } | undefined>,
  success?: TextKey,
): Promise<boolean> {
  const answer = await KVToast.whileWaiting(asked, { takesTouches: false });
  const isDone = answer?.rescode === 0;
  const text = isDone ? success && getLocale(success) : answer?.description || getLocale("Sign_bad_network");
  if (text && !exit.isLeavingRoom) KVToast.show(text);
  return isDone;
}
