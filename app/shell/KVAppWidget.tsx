import { observer } from "mobx-react-lite";
import { NewLoginWidget } from "../login/NewLoginWidget";
import { KVTabBarWidget } from "./home/KVTabBarWidget";
import type { KVAppState } from "./KVAppState";

/** The root page, below all others. */
export const KVAppWidget = observer(function KVAppWidget({ state }: { state: KVAppState }) {
  return state.isShowLogin ? <NewLoginWidget /> : <KVTabBarWidget />;
});
