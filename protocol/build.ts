/** What an installation may fix when it builds the app. */
export interface BuildChoices {
  /** "ios" or "android", where the browser is not to decide. */
  platform?: string;
  /** The country of new phone numbers, such as "CN". */
  country?: string;
  /** Where users write to. */
  supportMailbox?: string;
  /** Allows the test environment. */
  isTestEnvi?: boolean;
  /** Shows the developers' page. */
  isLabOpen?: boolean;
  /** Eight digits with which the phone numbers for tests begin. No phone has them, and the app takes them all the same. */
  testNumberPrefix?: string;
  /** Where reports of uncaught errors go. */
  sentryDSN?: string;
  /** The app's ids at the social platforms. They are public; the secrets that belong to them stay with the service. */
  socialAppIds?: { wechat?: string; qq?: string; dingtalk?: string };
}

/** What the build knows of this installation. */
export interface BuildFacts extends BuildChoices {
  version: string;
  buildNumber: string;
  appId: string;
  linkKey: string;
  feedbackKey: string;
  feedbackVector: string;
  /** The service takes accounts of other platforms. */
  socialDev: boolean;
}

declare const __BUILD_FACTS__: BuildFacts;

export const buildFacts: BuildFacts = __BUILD_FACTS__;
