import { useRef } from "react";
import { PlatformView } from "../../platform/channels/PlatformView";
import { isIOS } from "../../platform/device/platformKind";
import { ReplayKit } from "./ReplayKit";

interface ReplayPickerViewProps {
  /** The broadcast extension that the button offers. */
  bundleId: string;
  onPressed: () => void;
  /** Its name for screen readers. */
  label: string;
  showsMicrophoneButton?: boolean;
  size?: { width: number; height: number };
  className?: string;
}

/** The iPhone's own button for sharing the screen. It is invisible and covers the app's button. Only on iOS. */
export function ReplayPickerView(props: ReplayPickerViewProps) {
  // The press may arrive after the menu with the button has closed.
  const latest = useRef(props);
  latest.current = props;
  if (!isIOS()) return null;
  const { bundleId, label, showsMicrophoneButton = false, size = { width: 60, height: 60 }, className } = props;
  return (
    <PlatformView
      type="ReplayPickerViewType"
      params={{ preferredExtension: bundleId, ...size, showsMicrophoneButton, label }}
      {...(className !== undefined && { className })}
      onCreated={() => ReplayKit.onPressed(() => latest.current.onPressed())}
    />
  );
}
