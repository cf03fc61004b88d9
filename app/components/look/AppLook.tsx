import { autorun } from "mobx";
import { type ReactNode, useEffect } from "react";
import { KVLocale } from "../../core/texts/KVLocale";
import { drawAlerts } from "../dialogs/CommonAlertWidget";
import "./look.css";
import { ToastView } from "./ToastView";

drawAlerts();

/** Gives the app's pages their look, and lays the toasts over them. */
export function AppLook({ children }: { children: ReactNode }) {
  // Screen readers and the styles with `:lang()` go by it.
  useEffect(
    () =>
      autorun(() => {
        document.documentElement.lang = KVLocale.of().isEn ? "en" : "zh";
      }),
    [],
  );
  return (
    <>
      {children}
      <ToastView />
    </>
  );
}
