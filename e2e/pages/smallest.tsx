import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { createRoot } from "react-dom/client";

/** The smallest possible page of this kind: the libraries, a store and a button. */
const store = observable({ isOpen: false });

const Smallest = observer(function Smallest() {
  return store.isOpen ? (
    <input placeholder="Enter phone number" />
  ) : (
    <button
      type="button"
      onClick={() =>
        runInAction(() => {
          store.isOpen = true;
        })
      }
    >
      Log In
    </button>
  );
});

createRoot(document.getElementById("app") as HTMLElement).render(<Smallest />);
