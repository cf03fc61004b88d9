import { observer } from "mobx-react-lite";
import { pickOne } from "../../components/pages/PickOnePage";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { RowGroup } from "../../components/rows/RowGroup";
import type { PushedPage } from "../../core/navigation/PageStack";
import { usePushedPage } from "../../core/navigation/PageStackView";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import type { KVMeetingCreateEditIndexState } from "./KVMeetingCreateEditIndexState";
import type { MeetingStart } from "./MeetingStart";
import { KVTimePicker } from "./pickers/KVTimePicker";
import { showPicker } from "./showPicker";

/** The rules by their number. */
const cycleNames = [
  "Meeting_only_once",
  "Meeting_dayly",
  "Meeting_weekly",
  "Meeting_twice_week",
  "Meeting_monthly",
] as const;

/** When the meeting begins, how long it takes, and whether it repeats. */
export const TimeRows = observer(function TimeRows({ state }: { state: KVMeetingCreateEditIndexState }) {
  const page = usePushedPage();
  const { start, duration } = state;
  const { cycle, zone } = start;
  const pickDuration = () =>
    showPicker(
      getLocale("Meeting_duration"),
      KVTimePicker(duration),
      (seconds) => state.setDuration(seconds),
      page.stack,
    );
  return (
    <RowGroup>
      <ItemDetail
        title={getLocale("Meeting_cycle")}
        value={getLocale(cycleNames[cycle])}
        valueColor={cycle === 0 ? "var(--maintextLowColor)" : "var(--mainTitleColor)"}
        onTap={() => pickCycle(start, page)}
      />
      <ItemDetail
        title={getLocale("Meeting_select_timezone")}
        value={zone.label + zone.name}
        valueColor="var(--mainTitleColor)"
        valueSize={KVLocale.of().isEn ? 12 : 15}
        onTap={() => pickZone(start, page)}
      />
      <ItemDetail
        title={getLocale("Meeting_start_time")}
        value={start.text}
        valueColor="var(--mainTitleColor)"
        onTap={() => pickStart(start, page)}
      />
      <ItemDetail
        title={getLocale("Meeting_duration")}
        value={durationText(duration)}
        valueColor="var(--mainTitleColor)"
        onTap={pickDuration}
      />
    </RowGroup>
  );
});

/** In milliseconds: by then the first sheet has closed. */
const betweenSheets = 250;

/** Each rule has its own kind of start, so the start picker opens next. */
function pickCycle(start: MeetingStart, page: PushedPage): void {
  const title = getLocale("Meeting_cycle");
  const picker = {
    wheels: [{ label: title, rows: cycleNames.map((name) => getLocale(name)), start: start.cycle }],
    finalTime: ([cycle = 0]: readonly number[]) => cycle,
  };
  const onPicked = (cycle: number) => {
    start.setCycle(cycle);
    setTimeout(() => {
      if (page.stack.top === page) pickStart(start, page);
    }, betweenSheets);
  };
  showPicker(title, picker, onPicked, page.stack);
}

function pickStart(start: MeetingStart, page: PushedPage): void {
  showPicker(getLocale("Meeting_start_time"), start.picker, (time) => start.pick(time), page.stack);
}

function pickZone(start: MeetingStart, page: PushedPage): void {
  const { zone, zones } = start;
  page.stack.push(
    pickOne({
      title: getLocale("Meeting_select_timezone"),
      rows: zones.map((zone) => ({ key: zone.id, ...zone })),
      chosen: zones.find(({ label, name }) => label === zone.label && name === zone.name)?.id ?? "",
      onPick: ({ key }) => start.setZone(key),
    }),
  );
}

function durationText(seconds: number): string {
  const minutes = Math.round(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  const { isZh } = KVLocale.of();
  const hourUnit = getLocale("Day_hour") + (hours > 1 && !isZh ? "s" : "");
  return `${hours} ${hourUnit} ${rest} ${getLocale(rest > 1 ? "Day_minute" : "Day_minute_unit")}`;
}
