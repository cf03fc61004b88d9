import { action, makeObservable, observable } from "mobx";
import type { Tool } from "./KVPainter";

/** What the user draws with. It begins anew whenever the board opens. */
export class KVWBSettingModel {
  currentTool: Tool = "pencil";
  /** The tools give way as soon as somebody draws. */
  isToolbarOpen = true;
  /** Six hexadecimal digits. */
  lineColor = "FF0000";
  areaColor = "FF0000";
  fontColor = "FF0000";
  /** In pixels. */
  lineWidth = 1;
  fontSize = 16;

  constructor() {
    makeObservable(
      this,
      {
        currentTool: observable,
        isToolbarOpen: observable,
        lineColor: observable,
        areaColor: observable,
        fontColor: observable,
        lineWidth: observable,
        fontSize: observable,
        change: action,
      },
      { name: "KVWBSettingModel" },
    );
  }

  change(changes: Partial<Omit<KVWBSettingModel, "change">>): void {
    Object.assign(this, changes);
  }
}
