import { PlatformView } from "../../platform/channels/PlatformView";
import { PortixSonari } from "./PortixSonari";

interface SonariRenderViewProps {
  className?: string | undefined;
  /** Gets the id that canvases and layouts need. */
  onCreated?: (viewId: number) => void;
  /** The id is no longer valid. */
  onDisposed?: (viewId: number) => void;
}

/** A box in which the engine draws videos. It frees its native view when it is removed. */
export function SonariRenderView({ onDisposed, ...view }: SonariRenderViewProps) {
  const free = (viewId: number) => {
    onDisposed?.(viewId);
    void PortixSonari.removeNativeView({ viewId });
  };
  return <PlatformView type="SonariRenderView" {...view} onDisposed={free} />;
}
