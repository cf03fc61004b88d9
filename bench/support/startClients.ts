import { fork } from "node:child_process";
import { once } from "node:events";
import { fileURLToPath } from "node:url";
import type { Orders } from "./clientProcess";

/** Many clients in another process. Each order resolves when it is done. */
export type Clients = { [Order in keyof Orders]: (...args: Parameters<Orders[Order]>) => Promise<number> } & {
  end(): void;
};

export function startClients(): Clients {
  const file = fileURLToPath(new URL("./clientProcess.ts", import.meta.url));
  const child = fork(file, { execArgv: ["--import", "tsx"] });
  const tell = async (order: keyof Orders, args: object = {}) => {
    child.send({ order, args });
    const [answer] = await once(child, "message");
    return answer as number;
  };
  return {
    open: (args) => tell("open", args),
    send: (args) => tell("send", args),
    close: () => tell("close"),
    end: () => child.kill(),
  };
}
