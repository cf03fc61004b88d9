import { makeAutoObservable } from "mobx";
import type { Tool } from "./KVPainter";

/** The user's drawing tool and its settings. They are reset each time the board opens. */
export class KVWBSettingModel {
  currentTool: Tool = "pencil";
  /** The toolbar closes when the user starts to draw. */
  isToolbarOpen = true;
  /** Six hexadecimal digits. */
  lineColor = "FF0000";
  areaColor = "FF0000";
  fontColor = "FF0000";
  /** In pixels. */
  lineWidth = 1;
  fontSize = 16;

  constructor() {
    makeAutoObservable(this, {}, { name: "KVWBSettingModel", deep: false });
  }

  change(changes: Partial<Omit<KVWBSettingModel, "change">>): void {
    Object.assign(this, changes);
  }
}
