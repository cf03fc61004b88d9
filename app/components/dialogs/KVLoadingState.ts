import { action, makeObservable, observable } from "mobx";

/** While `loading` is set, the pages that observe it lay a spinner over themselves. */
export class KVLoadingState {
  static readonly loadingState = new KVLoadingState();

  loading = false;

  constructor() {
    makeObservable(this, { loading: observable, setLoad: action }, { name: "_KVLoadingState" });
  }

  setLoad(loading: boolean): void {
    this.loading = loading;
  }
}
