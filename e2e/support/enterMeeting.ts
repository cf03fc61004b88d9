import type { Page } from "playwright-core";
import type { Seeded } from "../../service/seed";

/** Signs in on a bare page with channels and joins the meeting, as the app does before it opens the room. */
export async function enterMeeting(page: Page, { uid, account, password }: Person, meetingid: string): Promise<void> {
  const refused = await page.evaluate(
    async ({ uid, account, password, chatRoomId }) => {
      const { methodChannel } = window.channels;
      const chat = methodChannel("portix_chatto");
      const answers = [
        await methodChannel("portix_acctra").invoke("accountLogin", { account, password }),
        await chat.invoke("open", { uid, region: "cn", tags: [], token: "" }),
        await chat.invoke("joinChatRoom", { chatRoomId, extra: {} }),
      ];
      return answers.find((answer) => !(answer as { success: boolean }).success);
    },
    { uid: Number(uid), account, password, chatRoomId: Number(meetingid) },
  );
  if (refused) throw new Error(`No entrance to the meeting: ${JSON.stringify(refused)}`);
}

type Person = Seeded["accounts"][string];
