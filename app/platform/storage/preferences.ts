import { KeptValues } from "./KeptValues";

/** What `LocalStorage` keeps. Here for code that runs before the app has loaded. */
export const preferences = new KeptValues("preferences");
