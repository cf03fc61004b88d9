import { maskedText } from "../../protocol/maskedText";
import { KVLogger } from "../core/log/KVLogger";

const timeOut = 15_000;
const json = { "content-type": "application/json;chartset-utf8" };

/** A server that refused, or that could not be reached: then it has no status. */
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

/** For the few requests that do not go through the service SDK: JSON there, JSON back. */
export const KVHTTP = {
  /** Other headers take the place of the one for JSON. */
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
