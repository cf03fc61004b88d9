import { toBase64 } from "../../../protocol/base64";
import { buildFacts } from "../../../protocol/build";
import { files } from "../../platform/storage/files";
import { Portixlogger } from "../Portixlogger";
import { Portixdevicemodel } from "./Portixdevicemodel";

interface Feedback {
  appId: string;
  uid: string;
  comment: string;
  contact: string;
  /** The archive of the logs, if it is sent along. */
  filePath?: string;
  /** The analytics' id of the device, in place of the phone's own. */
  tdid?: string;
}

/** In milliseconds. The archive may be large and the network slow. */
const longestUpload = 120_000;

/** Sends the user's feedback. */
export const Portixfeedback = {
  /** Tells whether the service took it. */
  async post({ filePath, ...feedback }: Feedback): Promise<boolean> {
    const form = new FormData();
    form.set("nolvy", await encrypt(JSON.stringify(await report(feedback))));
    if (filePath !== undefined) form.set("file", await attachment(filePath));
    const { status } = await fetch("/userFeedbackSec", {
      method: "POST",
      body: form,
      signal: AbortSignal.timeout(longestUpload),
    });
    const taken = status === 204 || status === 206;
    if (!taken) Portixlogger.error("Portixfeedback", "Portixfeedback post fail status:", status);
    return taken;
  },
};

async function report({ appId, uid, comment, contact, tdid }: Feedback) {
  const device = Portixdevicemodel;
  const [productVer, phoneType, osVer, guid, marketChannel, networkState, serviceProvider, model] = await Promise.all([
    device.appVersion(),
    device.phoneType(),
    device.systemVersion(),
    device.guid(),
    device.marketChannel(),
    device.networkState(),
    device.serviceProvider(),
    device.modelName(),
  ]);
  const about = {
    productVer,
    phoneType,
    osVer,
    guid: tdid || guid,
    marketChannel,
    networkState,
    serviceProvider,
    model,
  };
  const said = { uid, feedback: comment, contactInfo: contact };
  return { appId, sign: "", data: { reportType: "UFB", logtype: "feedback", ...about, ...said } };
}

/** The service expects this encryption in addition to that of the connection. */
async function encrypt(text: string): Promise<string> {
  const encoder = new TextEncoder();
  const key = await crypto.subtle.importKey("raw", encoder.encode(buildFacts.feedbackKey), "AES-CBC", false, [
    "encrypt",
  ]);
  const iv = encoder.encode(buildFacts.feedbackVector);
  return toBase64(new Uint8Array(await crypto.subtle.encrypt({ name: "AES-CBC", iv }, key, encoder.encode(text))));
}

async function attachment(path: string): Promise<File> {
  const bytes = (await files.read(path)) as Uint8Array<ArrayBuffer>;
  return new File([bytes], path.slice(path.lastIndexOf("/") + 1), { type: "application/octet-stream" });
}
