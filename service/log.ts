/** Where the service writes its lines: names, codes and sizes, never what people wrote or keep secret. */
export type Log = (line: string) => void;

export const consoleLog: Log = (line) => console.info(`${new Date().toISOString()} ${line}`);
