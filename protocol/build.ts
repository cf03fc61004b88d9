/** What an installation can set when it builds the app. */
export interface BuildChoices {
  /** "ios" or "android". Without it, the browser decides. */
  platform?: string;
  /** The country of new phone numbers, such as "CN". */
  country?: string;
  /** The e-mail address for users' questions. */
  supportMailbox?: string;
  /** Allows the test environment. */
  isTestEnvi?: boolean;
  /** Shows the developers' page. */
  isLabOpen?: boolean;
  /** The first eight digits of phone numbers for tests. The app accepts these, although no phone has them. */
  testNumberPrefix?: string;
  /** Where reports of uncaught errors go. */
  sentryDSN?: string;
  /** The app's ids at the social platforms. They are public; the secrets that belong to them stay with the service. */
  socialAppIds?: { wechat?: string; qq?: string; dingtalk?: string };
}

/** The facts about this installation that are built into the app. */
export interface BuildFacts extends BuildChoices {
  version: string;
  buildNumber: string;
  appId: string;
  linkKey: string;
  feedbackKey: string;
  feedbackVector: string;
  /** The service accepts accounts of social platforms. */
  socialDev: boolean;
}

declare const __BUILD_FACTS__: BuildFacts;

export const buildFacts: BuildFacts = __BUILD_FACTS__;
