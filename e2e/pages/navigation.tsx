import { runInAction } from "mobx";
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { GlobalStatic } from "../../app/core/navigation/GlobalStatic";
import { type Page, PageStack } from "../../app/core/navigation/PageStack";
import { PageStackView, usePushedPage } from "../../app/core/navigation/PageStackView";
import { onBackKey } from "../../app/platform/backKey";
import { homeTabs } from "../../app/shell/home/homeTabs";
import { KVTabBarWidget } from "../../app/shell/home/KVTabBarWidget";

/** Pages without any function, for a stack. */
function plainPage(name: string, more: Partial<Page> = {}): Page {
  return { name, draw: () => <PlainPage name={name} />, ...more };
}

function PlainPage({ name }: { name: string }) {
  const pushed = usePushedPage();
  const { stack } = pushed;
  return (
    <div style={{ height: "100%", overflow: "auto" }}>
      <h1>{name}</h1>
      <input aria-label={`Text of ${name}`} />
      <button type="button" onClick={() => stack.push(plainPage("Next"))}>
        Open a page
      </button>
      <button type="button" onClick={() => stack.push(plainPage("Dialog", { overlay: true }))}>
        Open a dialog
      </button>
      <button type="button" onClick={() => GlobalStatic.context.push(room())}>
        Open a room
      </button>
      <button type="button" onClick={() => stack.push({ draw: fail })}>
        Open a broken page
      </button>
      <button type="button" onClick={() => pushed.remove()}>
        Close {name}
      </button>
      <p>Long</p>
    </div>
  );
}

function fail(): never {
  throw new Error("This page cannot be drawn");
}

/** A page with its own stack. Going back never closes it. */
function room(): Page {
  const stack = new PageStack();
  stack.push(plainPage("Room"));
  return {
    holdsPages: true,
    draw: () => <PageStackView stack={stack} />,
    mayPop() {
      stack.pop();
      return false;
    },
    dispose: () => stack.close(),
  };
}

/** The app's own home page, whose first tab cannot be drawn. */
function brokenTabs(): Page {
  runInAction(() => {
    for (const tab of homeTabs) tab.Page = tab === homeTabs[0] ? fail : () => <p>{tab.name}</p>;
  });
  return { draw: () => <KVTabBarWidget /> };
}

GlobalStatic.context.push(location.search === "?tabs" ? brokenTabs() : plainPage("Home"));
onBackKey(() => GlobalStatic.context.back());
createRoot(document.getElementById("app") as HTMLElement).render(
  <StrictMode>
    <PageStackView stack={GlobalStatic.context} />
  </StrictMode>,
);
