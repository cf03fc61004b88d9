import { useLayoutEffect, useRef } from "react";
import type { ValueMap } from "../../../protocol/values";
import { openView } from "./channels";

interface PlatformViewProps {
  type: string;
  params?: ValueMap;
  className?: string | undefined;
  onCreated?: (id: number) => void;
  /** Called before a view that replaces this one gets its id. */
  onDisposed?: (id: number) => void;
}

const noParams: ValueMap = {};

/** An empty box that the host fills. The app never looks into it. */
export function PlatformView(props: PlatformViewProps) {
  const box = useRef<HTMLDivElement>(null);
  const latest = useRef(props);
  latest.current = props;

  useLayoutEffect(() => {
    if (!box.current) return;
    let id: number | undefined;
    const close = openView(
      { type: props.type, box: box.current, params: latest.current.params ?? noParams },
      (created) => {
        id = created;
        latest.current.onCreated?.(created);
      },
    );
    return () => {
      if (id !== undefined) latest.current.onDisposed?.(id);
      close();
    };
  }, [props.type]);

  return <div key="platform-view" ref={box} className={props.className} />;
}
