import { maskedText } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";

const timeOut = 15_000;
const json = { "content-type": "application/json;chartset-utf8" };

/** The server refused, or could not be reached. Then there is no status. */
export class KVHTTPError extends Error {
  override name = "KVHTTPError";

  constructor(
    message: string,
    readonly status?: number,
  ) {
    super(message);
  }
}

const log = (line: string) => KVLogger.logInfo(line, "THttp");

/** For the few JSON requests that do not go through the service SDK. */
export const KVHTTP = {
  /** Custom headers replace the JSON header. */
  async post(url: string, data: object = {}, headers: Record<string, string> = json): Promise<unknown> {
    log(`请求地址 ${url} 请求参数 ${maskedText(data)}`);
    try {
      const signal = AbortSignal.timeout(timeOut);
      const answer = await fetch(url, { method: "POST", headers, body: JSON.stringify(data), signal });
      const body = await answer.text();
      if (!answer.ok) throw new KVHTTPError(body, answer.status);
      log(`请求地址 ${url} 状态码 ${answer.status} 返回值 ${body.length}`);
      return JSON.parse(body);
    } catch (error) {
      const { message, status } = error instanceof KVHTTPError ? error : new KVHTTPError(String(error));
      log(`请求地址 ${url} 状态码 ${status} 返回msg ${message.slice(0, 200)}`);
      throw new KVHTTPError(message, status);
    }
  },
};
