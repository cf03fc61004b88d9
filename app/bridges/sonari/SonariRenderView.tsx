import { PlatformView } from "../../platform/channels/PlatformView";
import { PortixSonari } from "./PortixSonari";

interface SonariRenderViewProps {
  className?: string | undefined;
  /** Hands over the id that canvases and layouts name. */
  onCreated?: (viewId: number) => void;
  /** The id is no longer good for anything. */
  onDisposed?: (viewId: number) => void;
}

/** A box in which the engine draws videos. It frees itself when it goes. */
export function SonariRenderView({ onDisposed, ...view }: SonariRenderViewProps) {
  const free = (viewId: number) => {
    onDisposed?.(viewId);
    void PortixSonari.removeNativeView({ viewId });
  };
  return <PlatformView type="SonariRenderView" {...view} onDisposed={free} />;
}
