import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { newPerson } from "../support/browser";
import { setStage } from "../support/stage";

const stage = setStage();
let address: string;

beforeAll(async () => {
  address = `${stage.service.appOrigin}/e2e/pages/phone.html`;
});

test("stored data is there after a reload, and each profile has its own", async () => {
  const page = await newPerson(stage.browser, address);
  await page.evaluate(async () => {
    const { LocalStorage, SqliteFile } = window.phone;
    void LocalStorage.set("history", "x".repeat(10_000_000));
    if ((await LocalStorage.get("history"))?.length !== 10_000_000) throw new Error("not there at once");
    const database = await SqliteFile.open("book.db");
    await database.write((run) => {
      run("CREATE TABLE people (name TEXT)");
      run("INSERT INTO people VALUES ('Ann')");
    });
  });
  const kept = () =>
    page.evaluate(async () => {
      const database = await window.phone.SqliteFile.open("book.db");
      const [table] = database.query("SELECT count(*) AS tables FROM sqlite_master");
      return [(await window.phone.LocalStorage.get("history"))?.length, table?.tables];
    });
  await page.reload();
  expect(await kept()).toEqual([10_000_000, 1]);
  await page.goto(`${address}?profile=second`);
  expect(await kept()).toEqual([undefined, 0]);
});

/** Presses the back key as a phone does. */
const pressBack = (page: Page) => page.evaluate(() => history.back());

/** Presses the back key three times. Each time the page adds a "!" to its title and returns to its place. */
async function pressBackInVain(page: Page): Promise<void> {
  for (const title of ["Phone!", "Phone!!", "Phone!!!"]) {
    await pressBack(page);
    await page.waitForFunction((title) => document.title === title && history.state.backKey === "top", title);
  }
}

test("the back key always asks the app, also after a reload", async () => {
  const page = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/channels.html`);
  await page.goto(address);
  const listen = () =>
    page.evaluate(() => {
      window.phone.onBackKey(async () => {
        document.title += "!";
        return document.title.endsWith("!!!!") ? "leave" : "stay";
      });
    });
  await listen();
  await page.mouse.click(100, 100);
  await pressBackInVain(page);

  await page.reload();
  await listen();
  await pressBackInVain(page);
  await pressBack(page);
  await page.waitForURL(/channels/);
});

test("in a tab that was opened with the app, the back key closes it for good", async () => {
  const opener = await newPerson(stage.browser, `${stage.service.appOrigin}/e2e/pages/channels.html`);
  const opened = opener.context().waitForEvent("page");
  await opener.evaluate(
    (href) => Object.assign(document.createElement("a"), { href, target: "_blank" }).click(),
    address,
  );
  const page = await opened;
  await page.waitForFunction(() => window.phone);
  await page.evaluate(() => window.phone.onBackKey(async () => "leave"));
  await page.mouse.click(100, 100);
  await pressBack(page);
  await page.waitForURL("about:blank");
  const comesAgain = page.waitForURL(address, { timeout: 500 }).then(
    () => true,
    () => false,
  );
  await pressBack(page);
  expect(await comesAgain).toBe(false);
});

test("a pointer's position is right in a rotated frame", async () => {
  const page = await newPerson(stage.browser, address);
  await page.evaluate(() => {
    window.phone.landscape();
    window.addEventListener("pointerdown", ({ clientX, clientY }) => {
      document.title = JSON.stringify(window.phone.toFrame(clientX, clientY));
    });
  });
  await page.waitForFunction(() => window.phone.frame.turned);
  await page.evaluate(() => {
    const mark = document.createElement("button");
    mark.style.cssText = "position:fixed;left:700px;top:20px;width:2px;height:2px;padding:0;border:0";
    document.getElementById("app")?.append(mark);
  });
  await page.getByRole("button").click();
  expect(JSON.parse(await page.title())).toEqual({ x: 701, y: 21 });
});

test("a photo is taken, made smaller and cropped", async () => {
  const page = await newPerson(stage.browser, address);
  const taken = page.evaluate(() => window.phone.takePicture({ take: "Take", cancel: "Cancel" }));
  await page.waitForFunction(() => (document.querySelector("video")?.videoWidth ?? 0) > 0);
  await page.getByRole("button", { name: "Take" }).click();
  const size = await page.evaluate(
    async (path) => {
      const { imageCropper, imageAddress } = window.phone;
      const small = await imageCropper.sample(path, 200);
      const quarter = await imageCropper.crop(small, { left: 0.5, top: 0.5, right: 1, bottom: 1 });
      const picture = new Image();
      picture.src = await imageAddress(quarter);
      await picture.decode();
      return [picture.width, picture.height];
    },
    (await taken) ?? "",
  );
  expect(size[0]).toBe(100);
  expect(size[1]).toBeLessThan(100);
  // The camera's light is off again.
  expect(await page.evaluate(() => window.phone.devices.isOpen("camera"))).toBe(false);
});

test("a transparent picture from the gallery gets a white background", async () => {
  const page = await newPerson(stage.browser, address);
  await page.evaluate(() => {
    const pick = async () => {
      const picture = new Image();
      picture.src = await window.phone.imageAddress((await window.phone.pickFromGallery()) ?? "");
      await picture.decode();
      const context = document.createElement("canvas").getContext("2d") as CanvasRenderingContext2D;
      context.drawImage(picture, 0, 0);
      document.title = context.getImageData(0, 0, 1, 1).data.join();
    };
    addEventListener("click", pick, { once: true });
  });
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), page.touchscreen.tap(100, 100)]);
  const buffer = Buffer.from(
    await page.evaluate(() => document.createElement("canvas").toDataURL().slice(22)),
    "base64",
  );
  await chooser.setFiles({ name: "empty.png", mimeType: "image/png", buffer });
  await page.waitForFunction(() => document.title === "255,255,255,255");
});
