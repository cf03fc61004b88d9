/*
 * A page of buttons, each of which opens one kind of sheet or dialog or, in one case, calls the
 * function that changes the orientation. The wheel sheets share one helper, which remembers the
 * rows that the wheels report and shows them in a toast on confirmation. The other sheets use
 * fixed content, and nothing that is chosen here is kept after a sheet closes.
 */
import { Temporal } from "temporal-polyfill";
import { MainButton } from "../../../app/components/buttons/MainButton";
import { type Wheel, Wheels } from "../../../app/components/choices/Wheels";
import { BottomSheet, showBottomSheet, showChoices } from "../../../app/components/dialogs/BottomSheet";
import { showMeetingSwitchAlert } from "../../../app/components/dialogs/meetingDialogs";
import { KVPage } from "../../../app/components/pages/KVPage";
import { KVChangeLanguageDialog } from "../../../app/components/readyDialogs/KVChangeLanguageDialog";
import { KVSyncWeixinInfoDialog } from "../../../app/components/readyDialogs/KVSyncWeixinInfoDialog";
import { KVToast } from "../../../app/core/KVToast";
import { getLocale } from "../../../app/core/texts/KVLocale";
import { landscape } from "../../../app/platform/frame/orientation";

/**
 * Gives the multiples of `step` from zero, padded to two digits: a count of 4 and a step of 15
 * give 00, 15, 30 and 45.
 */
const twoDigits = (count: number, step = 1) =>
  Array.from({ length: count }, (_, row) => String(row * step).padStart(2, "0"));

/**
 * Runs from 2026-12-31 to 2027-12-31, both included, because 2027 has 365 days. Fixed dates keep
 * the rows the same on any day; a start at index 1 means 2027-01-01.
 */
const days = Array.from({ length: 366 }, (_, day) =>
  Temporal.PlainDate.from("2026-12-31").add({ days: day }).toString(),
);

/** As for the start of a meeting. */
const begin = (): Wheel[] => [
  { label: "Day", rows: days, start: 1, share: 2 },
  { label: "Hour", rows: twoDigits(24), start: 10 },
  { label: "Minute", rows: twoDigits(4, 15), start: 1 },
];

/** As for its length. */
const duration = (): Wheel[] => [
  { label: "Hours", rows: twoDigits(24), start: 1, behind: getLocale("Day_hour") },
  { label: "Minutes", rows: twoDigits(4, 15), start: 0, behind: getLocale("Day_minute_unit") },
];

function pickOnWheels(label: string, wheels: readonly Wheel[]): void {
  // Begins with the starting rows, so that confirming without turning a wheel also gives a result:
  // 01 and 00 for the duration. The order has to match that of `wheels`, since rows and wheels are
  // paired by index.
  let chosen: readonly number[] = wheels.map(({ start }) => start);
  showBottomSheet(
    () => (
      <BottomSheet onConfirm={() => KVToast.show(wheels.map(({ rows }, place) => rows[chosen[place] ?? 0]).join(" "))}>
        <Wheels
          wheels={wheels}
          onChanged={(rows) => {
            // A plain variable is enough, because nothing drawn depends on it. The confirm handler
            // reads it when it is called and so sees the last report.
            chosen = rows;
          }}
        />
      </BottomSheet>
    ),
    { label },
  );
}

function showLongSheet(): void {
  // The foot's button uses `sheet` inside its own content. This works because the handler runs on
  // a tap, after the assignment. The 40 days and the title of 64 letters without a break test both
  // height and width.
  const sheet = showBottomSheet(
    () => (
      <BottomSheet
        title={"x".repeat(64)}
        foot={
          <div style={{ padding: 12 }}>
            <MainButton onTap={() => sheet.remove()}>{getLocale("Sign_action_join")}</MainButton>
          </div>
        }
      >
        {days.slice(0, 40).map((day) => (
          <p key={day} style={{ padding: 12 }}>
            {day}
          </p>
        ))}
      </BottomSheet>
    ),
    { label: "A long sheet" },
  );
}

const showPhotoChoices = () =>
  showChoices(getLocale("Header_Icon"), [
    { words: getLocale("User_select_in_photos"), onTap: () => KVToast.show("Photos") },
    { words: getLocale("User_upload_photo"), onTap: () => KVToast.show("Camera") },
  ]);

/**
 * `save` resolves to true without storing anything, so the dialog meets only the successful case.
 */
const offerProfile = () =>
  KVSyncWeixinInfoDialog.showSyncWeixinInfoDialog({ headerUrl: "", nickName: "Ada", save: async () => true });

/** A white card on a white page: only its shadow makes it visible. */
const showSwitch = ({ currentTarget }: { currentTarget: Element }) =>
  showMeetingSwitchAlert(
    currentTarget,
    () => (
      <p style={{ padding: 16, width: 160, background: "#fff", borderRadius: 8, boxShadow: "0 2px 12px #0003" }}>
        A card
      </p>
    ),
    { label: "Switch" },
  );

export function Sheets() {
  // The wheels are built on each tap, not once when the module loads, so their translated units
  // are looked up at that moment.
  return (
    <KVPage title="Sheets">
      <div style={{ display: "grid", gap: 12, padding: 16, background: "#fff" }}>
        <MainButton onTap={showPhotoChoices}>Choices</MainButton>
        <MainButton onTap={() => KVChangeLanguageDialog.showChangeLanguageDialog()}>Language</MainButton>
        <MainButton onTap={offerProfile}>Profile</MainButton>
        <MainButton onTap={() => pickOnWheels("Begin", begin())}>Begin</MainButton>
        <MainButton onTap={() => pickOnWheels("Duration", duration())}>Duration</MainButton>
        <MainButton onTap={showLongSheet}>Long sheet</MainButton>
        <MainButton onTap={landscape}>On its side</MainButton>
        <button type="button" onClick={showSwitch} style={{ justifySelf: "end", minHeight: 44 }}>
          Switch
        </button>
      </div>
    </KVPage>
  );
}
