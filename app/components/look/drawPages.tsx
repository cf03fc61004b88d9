import { autorun } from "mobx";
import { StrictMode, useEffect } from "react";
import { createRoot } from "react-dom/client";
import { GlobalStatic } from "../../core/navigation/GlobalStatic";
import { PageStackView } from "../../core/navigation/PageStackView";
import { KVLocale } from "../../core/texts/KVLocale";
import { drawAlerts } from "../dialogs/CommonAlertWidget";
import "./look.css";
import { ToastView } from "./ToastView";

drawAlerts();

/** Shows the app's pages from now on, with their look and the toasts over them. */
export function drawPages(root: HTMLElement): void {
  createRoot(root).render(
    <StrictMode>
      <Pages />
    </StrictMode>,
  );
}

function Pages() {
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
      <PageStackView stack={GlobalStatic.context} />
      <ToastView />
    </>
  );
}
