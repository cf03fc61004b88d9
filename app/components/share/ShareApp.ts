/** The apps to which people hand an invitation. */
export type ShareApp = "wechat" | "qq" | "dingtalk";
