/** What the build knows of this installation. */
export interface BuildFacts {
  version: string;
  buildNumber: string;
  appId: string;
  linkKey: string;
  feedbackKey: string;
  feedbackVector: string;
  /** "ios" or "android", where the browser is not to decide. */
  platform?: string;
  /** The country of new phone numbers, such as "CN". */
  country?: string;
}

declare const __BUILD_FACTS__: BuildFacts;

export const buildFacts: BuildFacts = __BUILD_FACTS__;
