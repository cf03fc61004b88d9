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

/** Renders the app's pages, with the toasts over them. */
export function drawPages(root: HTMLElement): void {
  createRoot(root).render(
    <StrictMode>
      <Pages />
    </StrictMode>,
  );
}

function Pages() {
  // Screen readers and `:lang()` styles use it.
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
