import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { writePaintStream } from "../../../app/whiteboard/board/paintStream";
import { strokeOf } from "../../../app/whiteboard/board/strokes";
import { WhiteBoardService as Board } from "../../../protocol/catalogue";
import { TestClient } from "../../../service/testing/TestClient";
import { boardPicture } from "../../support/boardPicture";
import { newPerson } from "../../support/browser";
import { cuttableSocket } from "../../support/cuttableSocket";
import { finger } from "../../support/finger";
import { TestMeeting } from "../../support/meeting";
import { press } from "../../support/signIn";
import { setStage } from "../../support/stage";

const stage = setStage();

type Seat = ReturnType<TestMeeting["invite"]>;

const address = () => `${stage.service.appOrigin}/e2e/pages/whiteboard.html`;

async function enter(page: Page, { uid, token, room }: Seat): Promise<void> {
  await page.goto(address());
  await page.waitForFunction(() => window.whiteboard);
  await page.evaluate(([uid, token, room]) => window.whiteboard.enter(uid, token, room), [uid, token, room] as const);
  await page.getByText("1/5").waitFor();
  // It is invisible at first.
  await page.getByRole("status", { name: "Loading", includeHidden: true }).waitFor({ state: "detached" });
}

/** Whether some pixel of the board has this colour, as red, green and blue. */
const shows = (page: Page, ...color: [number, number, number]) =>
  page
    .locator("canvas")
    .first()
    .evaluate((canvas: HTMLCanvasElement, color) => {
      const pixels = canvas.getContext("2d")?.getImageData(0, 0, canvas.width, canvas.height).data ?? [];
      return pixels.some((_, at) => at % 4 === 0 && color.every((part, index) => pixels[at + index] === part));
    }, color);

async function seeTheSame(...pages: Page[]): Promise<void> {
  const [first, ...others] = pages as [Page, ...Page[]];
  for (const other of others)
    await expect.poll(async () => (await boardPicture(other)) === (await boardPicture(first))).toBe(true);
}

test("no drawing is lost: not by a broken connection, not by a reload, and not for late members", async () => {
  const meeting = new TestMeeting(stage.service);
  const [anna, ben, carla] = await Promise.all([1, 2, 3].map(() => newPerson(stage.browser, "about:blank")));
  if (!anna || !ben || !carla) throw new Error("Somebody is missing");
  const line = await cuttableSocket(ben);
  const seats = [1, 2, 3].map(() => meeting.invite()) as [Seat, Seat, Seat];
  await enter(anna, seats[0]);
  await enter(ben, seats[1]);
  const blank = await boardPicture(anna);
  await anna.evaluate(({ room, uid }) => window.whiteboard.letDraw(room, uid, true), seats[1]);
  await ben.getByRole("toolbar").waitFor();

  await (await finger(ben))(200, 400);
  await press(anna, "Blue");
  await (await finger(anna, "sideways"))(150, 250);
  await seeTheSame(anna, ben);
  expect(await boardPicture(anna)).not.toBe(blank);
  expect(await shows(ben, 0, 102, 255)).toBe(true);

  // He draws while offline, and reloads the page before the connection is back.
  const before = await boardPicture(anna);
  await line.cut();
  await (await finger(ben))(450, 600);
  await ben.waitForTimeout(1000);
  expect(await boardPicture(anna)).toBe(before);
  await Promise.all([ben.reload(), line.mend()]);
  await enter(ben, seats[1]);
  await expect.poll(async () => (await boardPicture(anna)) === before).toBe(false);
  await seeTheSame(anna, ben);

  await enter(carla, seats[2]);
  await seeTheSame(anna, carla);
  await press(ben, "Put the tools away");
  await press(ben, "Drawing tools");
  await press(ben, "Undo");
  await expect.poll(async () => (await boardPicture(carla)) === before).toBe(true);
  await seeTheSame(anna, ben, carla);

  await press(ben, "Next page");
  await carla.getByText("2/5").waitFor();
  await expect.poll(async () => (await boardPicture(anna)) === blank).toBe(true);
});

test("a page is drawn once for many changes that come together: a script could keep the host's page busy with them", async () => {
  const meeting = new TestMeeting(stage.service);
  const page = await newPerson(stage.browser, "about:blank");
  await enter(page, meeting.invite());
  const { uid, token, room: roomId } = meeting.invite();
  const client = await TestClient.open(stage.service.appOrigin, "script");
  await client.call("portix_acctra", "anonymousLogin", { uid: Number(uid), token });
  await client.as(uid, token, true);
  await client.join(roomId);
  await page.evaluate(([room, uid]) => window.whiteboard.letDraw(room, uid, true), [roomId, uid] as const);
  const { sessionId } = await client.ask(Board.vmtgWhiteBoardLogin, { roomId });
  const onPage = { roomId, sessionId, pageId: 1n };
  const ends = [1000, 3000].map((x) => ({ x, y: x }));
  const paintStream = writePaintStream(
    strokeOf(ends, "line", { color: "FF0000", width: 3 }, { width: 800, height: 450 }),
  );
  const draw = (paintId: bigint) =>
    client.ask(Board.vmtgWhiteBoardPaint, { ...onPage, data: { paintId, paintStream, timeStamp: paintId } });
  const blank = await boardPicture(page);
  const ids = Array.from({ length: 50 }, (_, index) => BigInt(index + 1));
  await Promise.all(ids.map(draw));
  await expect.poll(() => boardPicture(page)).not.toBe(blank);

  // The page is busy until all of them are undone.
  const drawn = page.evaluate(async () => {
    const { setTransform } = CanvasRenderingContext2D.prototype;
    let times = 0;
    CanvasRenderingContext2D.prototype.setTransform = function (...args: []) {
      times += 1;
      setTransform.apply(this, args);
    };
    for (const end = performance.now() + 1000; performance.now() < end; );
    await new Promise((resolve) => setTimeout(resolve, 500));
    return times;
  });
  await Promise.all(ids.map((paintId) => client.ask(Board.vmtgWhiteBoardUndoPaint, { ...onPage, paintId })));
  expect(await drawn).toBeLessThan(25);
  await expect.poll(() => boardPicture(page)).toBe(blank);
  client.socket.terminate();
});

test("the eraser takes a mark before the frame around it", async () => {
  const page = await newPerson(stage.browser, "about:blank", { viewport: { width: 812, height: 375 } });
  await enter(page, new TestMeeting(stage.service).invite());
  const drag = async (from: [number, number], to: [number, number]) => {
    await page.mouse.move(...from);
    await page.mouse.down();
    await page.mouse.move(...to, { steps: 5 });
    await page.mouse.up();
  };
  await press(page, "Blue");
  await drag([300, 150], [340, 190]);
  await press(page, "Drawing tools");
  await press(page, "Rectangle");
  await press(page, "Red");
  await drag([200, 80], [500, 300]);
  await press(page, "Drawing tools");
  await press(page, "Eraser");
  const colors = async () => [await shows(page, 0, 102, 255), await shows(page, 255, 0, 0)];
  expect(await colors()).toEqual([true, true]);
  // The service must have confirmed a stroke before it can be erased.
  const erase = (x: number, y: number) => async () => {
    await page.mouse.click(x, y);
    // The board is drawn with the next frame. Until then, the next click would erase the frame, too.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    return colors();
  };
  // Fingers do not hit a thin line exactly.
  await expect.poll(erase(335, 160)).toEqual([false, true]);
  await expect.poll(erase(450, 250)).toEqual([false, false]);
});

test("only the pen draws while the hand that holds it rests on the screen", async () => {
  const page = await newPerson(stage.browser, "about:blank", { viewport: { width: 812, height: 375 } });
  await enter(page, new TestMeeting(stage.service).invite());
  const devTools = await page.context().newCDPSession(page);
  // As fast as a person writes, however slow the machine is.
  let timestamp = Date.now() / 1000;
  const soon = () => {
    timestamp += 0.01;
    return { timestamp };
  };
  const pen = (type: "mousePressed" | "mouseMoved" | "mouseReleased", x: number, y: number) =>
    devTools.send("Input.dispatchMouseEvent", { type, x, y, button: "left", pointerType: "pen", ...soon() });
  /** The parts of the hand that touch the screen, at these positions. */
  const hand = (type: "touchStart" | "touchMove" | "touchEnd", ...places: number[]) =>
    devTools.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: places.map((x, id) => ({ id, x, y: 300 })),
      ...soon(),
    });
  const write = async (x: number, meanwhile = async () => {}) => {
    await pen("mousePressed", x, 100);
    await pen("mouseMoved", x + 20, 150);
    await meanwhile();
    await pen("mouseMoved", x + 40, 100);
    await pen("mouseReleased", x + 40, 100);
  };

  // It comes before the pen, rolls between two strokes, leaves, and comes back during the last one.
  await hand("touchStart", 500);
  await hand("touchMove", 510);
  await write(100);
  await hand("touchStart", 510, 560);
  await hand("touchMove", 520, 570);
  await hand("touchEnd");
  await write(200, async () => {
    await hand("touchStart", 500);
    await hand("touchMove", 510);
  });
  await hand("touchEnd");
  const withHand = await boardPicture(page);

  await press(page, "Next page");
  await page.getByText("2/5").waitFor();
  await write(100);
  await write(200);
  await expect.poll(async () => (await boardPicture(page)) === withHand).toBe(true);
});

test("a text at the lower edge stays above the keyboard while it is written, and the board keeps its size", async () => {
  const page = await newPerson(stage.browser, "about:blank", { viewport: { width: 812, height: 375 } });
  await enter(page, new TestMeeting(stage.service).invite());
  await press(page, "Text");
  const tapped = 340;
  await page.touchscreen.tap(200, tapped);
  await page.getByRole("textbox", { name: "Text" }).fill("Hello");
  await page.setViewportSize({ width: 812, height: 190 });
  const board = () => page.locator("canvas").first().boundingBox();
  const bar = 54;
  await expect.poll(async () => tapped + ((await board())?.y ?? 0)).toBeLessThan(190 - bar);
  expect((await board())?.height).toBe(375);
  await press(page, "Finish");
  await page.setViewportSize({ width: 812, height: 375 });
  await expect.poll(board).toMatchObject({ y: 0, height: 375 });
});

test("documents from others become plain data, or nothing", async () => {
  const page = await newPerson(stage.browser, address());
  await page.waitForFunction(() => window.whiteboard);
  const group = (color: string, width: string, path = "M1.0,2.0 L3.0,4.0") =>
    `<g fill="none" stroke="${color}" stroke-width="${width}" transform="matrix(none)"><path d="${path}"/></g>`;
  const span = (style: string, text: string) => `<span style="${style}">${text}</span>`;
  const line = { path: "M1.0,2.0 L3.0,4.0", color: "#FF0000", isFilled: false, width: 8.5, isWidthFixed: false };
  const cases: [string, unknown][] = [
    [`<svg>${group("#FF0000", "8.5")}</svg>`, [line]],
    [`<svg>${group("#00FF00", "1.9")}${group("#FF0000", "8.5")}</svg>`, [line]],
    [
      `<svg>${group("#00FF00", "2")}${group("none", "none")}${group("#FF0000", "8.5")}</svg>`,
      [
        { ...line, color: "#00FF00", width: 2, isWidthFixed: true },
        { ...line, color: "#00FF00", width: 2, isWidthFixed: true },
        { ...line, isWidthFixed: true },
      ],
    ],
    [`<svg><g fill="#0000FF" stroke="none"><path d="M1,1"/></g></svg>`, [expect.objectContaining({ isFilled: true })]],
    [`<svg>${group("url(//evil)", "1")}</svg>`, null],
    [`<svg>${group("#FF0000", "wide")}</svg>`, null],
    ["<svg><g>", null],
    // The parser writes the first two out each time they are used, and is busy for seconds with the last.
    [`<!DOCTYPE svg [<!ENTITY a '${group("#FF0000", "8.5")}'>]><svg>&a;</svg>`, null],
    [`<!DOCTYPE svg [<!ATTLIST g stroke CDATA "#FF0000">]><svg>${group("#FF0000", "8.5")}</svg>`, null],
    [`<svg>${'<g xmlns="a">'.repeat(3000)}${"</g>".repeat(3000)}</svg>`, null],
    [
      span("font-size:32px;color:#FF0000", "a&lt;b &amp;amp; c<br>d"),
      { text: "a<b &amp; c\nd", size: 32, color: "#FF0000" },
    ],
    // Neither may block the board.
    [
      span("font-size:32px;color:#FF0000", "a<br>".repeat(50_000)),
      expect.objectContaining({ text: "a\n".repeat(50_000) }),
    ],
    [span("font-size:32px;color:#FF0000", "<b>".repeat(80_000)), null],
    [span("font-size:32px", "x"), { text: "x", size: 16, color: "#ff0000" }],
    [span("font-size:32px;color:#FF0000", "<img src=x onerror=alert(1)>!"), { text: "!", size: 32, color: "#FF0000" }],
    [span("font-size:huge;color:#FF0000", "x"), null],
    ["only words", null],
  ];
  const read = await page.evaluate(
    (documents) => window.whiteboard.read(documents),
    cases.map(([document]) => document),
  );
  expect(read.map((one) => one ?? null)).toEqual(cases.map(([, expected]) => expected));
});
