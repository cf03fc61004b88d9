import { Wheels } from "../../components/choices/Wheels";
import { BottomSheet, showBottomSheet } from "../../components/dialogs/BottomSheet";
import type { PageStack } from "../../core/navigation/PageStack";
import type { Picker } from "./pickers/Picker";

/** Opens a sheet with the picker's wheels. `onPicked` is called only if the user confirms. */
export function showPicker<Value>(
  label: string,
  { wheels, finalTime }: Picker<Value>,
  onPicked: (value: Value) => void,
  stack: PageStack,
): void {
  let rows: readonly number[] = wheels.map(({ start }) => start);
  const draw = () => (
    <BottomSheet onConfirm={() => onPicked(finalTime(rows))}>
      <Wheels
        wheels={wheels}
        onChanged={(chosen) => {
          rows = chosen;
        }}
      />
    </BottomSheet>
  );
  showBottomSheet(draw, { label }, stack);
}
