import { type ChildProcess, spawn } from "node:child_process";
import { randomBytes } from "node:crypto";
import { once } from "node:events";
import { existsSync, mkdirSync, writeFileSync } from "node:fs";
import { delimiter, join, resolve } from "node:path";
import { createInterface } from "node:readline";
import type { Readable } from "node:stream";
import { setTimeout as pause } from "node:timers/promises";
import { freePort } from "../../ground/freePort";
import type { MediaServerSettings } from "../../ground/settings";
import { JanusLink } from "./JanusLink";

/** The parts of Janus that are not needed. */
const plugins = ["audiobridge", "duktape", "echotest", "lua", "nosip", "recordplay", "sip", "streaming", "textroom"];
const unused = {
  plugins: [...plugins, "videocall", "voicemail"],
  transports: ["http", "mqtt", "nanomsg", "pfunix", "rabbitmq"],
};

/** In milliseconds. On an idle machine Janus answers after 200. */
const longestStart = 15_000;

export function isJanusInstalled(): boolean {
  return (process.env.PATH ?? "").split(delimiter).some((folder) => existsSync(join(folder, "janus")));
}

/** The service's own media server. It accepts calls from this machine only, with a new secret at each start. */
export class JanusProcess {
  private constructor(
    private readonly shell: ChildProcess,
    readonly link: JanusLink,
  ) {}

  static async start(dataFolder: string, settings: MediaServerSettings): Promise<JanusProcess> {
    const folder = resolve(dataFolder, "mediaServer");
    const port = await freePort();
    const secret = randomBytes(16).toString("hex");
    writeSettings(folder, port, secret, settings);
    // The shell ends Janus when its input closes. Otherwise Janus would outlive a killed service and keep its ports.
    // It is not asked to end, as it can hang then and run on. Only Janus writes to the output, which ends with it.
    const script = 'janus -F "$0" 2>&1 & exec >/dev/null; cat; kill -9 $!';
    const shell = spawn("sh", ["-c", script, folder], { stdio: ["pipe", "pipe", "ignore"], detached: true });
    let lastLine = "nothing";
    createInterface({ input: shell.stdout }).on("line", (line) => {
      lastLine = line.trim() || lastLine;
    });
    try {
      return new JanusProcess(shell, await untilOpen(port, secret, shell.stdout));
    } catch (error) {
      shell.stdin.end();
      throw new Error(`Janus does not start. It last wrote: ${lastLine}`, { cause: error });
    }
  }

  async stop(): Promise<void> {
    this.link.close();
    this.shell.stdin?.end();
    const { exitCode, signalCode } = this.shell;
    // A shell that was killed, as by `pkill -f janus`, has no exit code.
    if (exitCode === null && signalCode === null) await once(this.shell, "exit");
  }
}

async function untilOpen(port: number, secret: string, output: Readable): Promise<JanusLink> {
  const start = performance.now();
  for (;;) {
    try {
      return await JanusLink.open(port, secret);
    } catch (error) {
      if (output.readableEnded || performance.now() - start > longestStart) throw error;
      await pause(50);
    }
  }
}

function writeSettings(folder: string, port: number, secret: string, settings: MediaServerSettings): void {
  const { udpPorts, publicAddress } = settings;
  const disabled = (names: readonly string[]) => names.map((name) => `libjanus_${name}.so`).join(",");
  const files = {
    "janus.jcfg": `general: { configs_folder = "${folder}"; api_secret = "${secret}"; debug_level = 2; debug_colors = false; }
media: { rtp_port_range = "${udpPorts}"; }
nat: { ${publicAddress ? `nat_1_1_mapping = "${publicAddress}"; keep_private_host = true; ` : ""}}
plugins: { disable = "${disabled(unused.plugins)}"; }
transports: { disable = "${disabled(unused.transports)}"; }`,
    "janus.transport.websockets.jcfg": `general: { json = "compact"; ws = true; ws_ip = "127.0.0.1"; ws_port = ${port}; }`,
    // Uids can be too large for numbers.
    "janus.plugin.videoroom.jcfg": "general: { string_ids = true; }",
  };
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, name), `${text}\n`, { mode: 0o600 });
}
