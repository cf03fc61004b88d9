import { KVToast } from "../../core/KVToast";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import type { RoomController } from "../core/RoomController";

/**
 * Returns whether the request succeeded. Shows the user the result, unless he has left the room. On a slow connection
 * he sees that it is running, and can go on: he must always be able to mute himself.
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
