import { observer } from "mobx-react-lite";
import { KVStatusButton } from "../../components/buttons/KVStatusButton";
import { named } from "../../components/buttons/named";
import { Slider } from "../../components/choices/Slider";
import type { PictureName } from "../../components/pictures/pictures";
import { getLocale } from "../../core/texts/KVLocale";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import type { Tool } from "../board/KVPainter";
import type { KVWBSettingModel } from "../board/KVWBSettingModel";
import styles from "./BoardPage.module.css";

const tools = [
  ["eraser", "Control_eraser", "whiteBoard/wb_clean"],
  ["text", "Control_text", "whiteBoard/wb_text"],
  ["rectangle", "Control_rectangle", "whiteBoard/wb_area"],
  ["pencil", "Control_pencil", "whiteBoard/wb_pencil"],
] as const satisfies [Tool, TextKey, string][];

const colors = [
  ["FF0000", "Control_red"],
  ["FF9900", "Control_orange"],
  ["FFF500", "Control_yellow"],
  ["00FF66", "Control_green"],
  ["00F0FF", "Control_cyan"],
  ["0066FF", "Control_blue"],
  ["8000FF", "Control_purple"],
  ["000000", "Control_black"],
  ["FFFFFF", "Control_white"],
] as const satisfies [string, TextKey][];

const fontSizes = [
  [20, "Wb_font_big"],
  [16, "Wb_font_middle"],
  [12, "Wb_font_small"],
] as const satisfies [number, TextKey][];

/** The setting that the palette changes for each tool. */
const colorOfTool = { pencil: "lineColor", rectangle: "areaColor", text: "fontColor", eraser: undefined } as const;

interface OperationWidgetProps {
  settings: KVWBSettingModel;
  canUndo: boolean;
  onUndo: () => void;
  onSave: () => void;
}

/** The tools of a member who may draw. They close when he starts to draw, and a button opens them again. */
export const OperationWidget = observer(function OperationWidget(props: OperationWidgetProps) {
  const { settings, canUndo, onUndo, onSave } = props;
  const { currentTool, isToolbarOpen } = settings;
  if (!isToolbarOpen)
    return (
      <div className={styles.edit}>
        <Tap
          name="Control_tools"
          picture="whiteBoard/wb_pencil_sel"
          onTap={() => settings.change({ isToolbarOpen: true })}
        />
      </div>
    );
  return (
    <>
      <div className={styles.choices}>
        {currentTool !== "eraser" && <Palette settings={settings} />}
        {currentTool === "text" && <FontSizes settings={settings} />}
        {currentTool === "pencil" && <LineWidth settings={settings} />}
      </div>
      <div role="toolbar" aria-label={getLocale("Control_tools")} className={styles.tools}>
        <Tap name="Control_undo" picture={`whiteBoard/wb_undo_${canUndo ? "nor" : "disable"}`} onTap={onUndo} />
        {tools.map(([tool, name, picture]) => (
          <Tap
            key={tool}
            name={name}
            picture={`${picture}_${tool === currentTool ? "sel" : "nor"}`}
            isChosen={tool === currentTool}
            onTap={() => settings.change({ currentTool: tool })}
          />
        ))}
        <Tap name="Control_save_picture" picture="whiteBoard/wb_download_nor" onTap={onSave} />
        <Tap
          name="Control_tools_away"
          picture="whiteBoard/wb_close_nor"
          onTap={() => settings.change({ isToolbarOpen: false })}
        />
      </div>
    </>
  );
});

function Tap({
  name,
  picture,
  onTap,
  isChosen,
}: {
  name: TextKey;
  picture: PictureName;
  onTap: () => void;
  isChosen?: boolean;
}) {
  return <KVStatusButton label={getLocale(name)} picture={picture} imageSize={32} isChosen={isChosen} onTap={onTap} />;
}

const Palette = observer(function Palette({ settings }: { settings: KVWBSettingModel }) {
  const key = colorOfTool[settings.currentTool];
  if (!key) return null;
  return (
    <fieldset className={styles.palette} aria-label={getLocale("Control_color")}>
      {colors.map(([color, name]) => (
        <button
          key={color}
          type="button"
          {...named(getLocale(name))}
          aria-pressed={settings[key] === color}
          onClick={() => settings.change({ [key]: color })}
        >
          <i style={{ background: `#${color}` }} />
        </button>
      ))}
    </fieldset>
  );
});

const FontSizes = observer(function FontSizes({ settings }: { settings: KVWBSettingModel }) {
  return (
    <fieldset className={styles.fonts} aria-label={getLocale("Control_font_size")}>
      {fontSizes.map(([fontSize, name]) => (
        <button
          key={fontSize}
          type="button"
          aria-pressed={settings.fontSize === fontSize}
          onClick={() => settings.change({ fontSize })}
        >
          {getLocale(name)}
        </button>
      ))}
    </fieldset>
  );
});

const LineWidth = observer(function LineWidth({ settings }: { settings: KVWBSettingModel }) {
  const { lineWidth, lineColor } = settings;
  return (
    <div className={styles.width}>
      <span>
        <i className={styles.dot} style={{ width: lineWidth, height: lineWidth, background: `#${lineColor}` }} />
      </span>
      <Slider
        className={styles.slider}
        value={lineWidth}
        min={1}
        max={10}
        label={getLocale("Control_line_width")}
        valueText={String(Math.round(lineWidth))}
        onChanged={(width) => settings.change({ lineWidth: width })}
      />
    </div>
  );
});
