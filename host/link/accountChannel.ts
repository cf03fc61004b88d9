import type { Value, ValueMap } from "../../protocol/values";
import type { ChannelSide } from "../ChannelSide";
import { keptAccount } from "./keptAccount";
import type { Presence } from "./Presence";
import type { ServiceLink } from "./ServiceLink";
import { askService, type FailureShape, passOn } from "./serviceChannels";

/** The channel reports failures in two shapes. */
const plain: FailureShape = (error) => ({ code: -1, error });
const withSuccess: FailureShape = (message) => ({ success: false, code: -1, message });

/** The app signs out if this takes longer or fails, so without a connection the stored user is returned. */
const autoLoginWithin = 5_000;

/** "portix_acctra": accounts, guests and their codes. */
export function accountChannel(link: ServiceLink, presence: Presence): ChannelSide {
  const ask = askService(link, "portix_acctra", plain);
  const askWithSuccess = askService(link, "portix_acctra", withSuccess);

  const signIn = (method: string) => async (args: ValueMap) => withoutSecret(await ask(method, args));

  /** Stores the secret from an answer, and returns the rest to the app. */
  async function withoutSecret({ signin, ...answer }: ValueMap): Promise<ValueMap> {
    if (typeof signin !== "string") return answer;
    const account = { signin, user: (answer.data ?? answer) as ValueMap };
    presence.signIn = { account };
    await keptAccount.write(account);
    return answer;
  }

  function signOut(method: string) {
    return (args: ValueMap): Value => {
      presence.signOut();
      // Not awaited: without a connection, the service signs the user out when the seat expires.
      ask(method, args).catch((error) => console.error(`"${method}" failed:`, error));
      return null;
    };
  }

  return {
    ...passOn(ask, ["getOptWithParameters", "getSmsWithParameters"]),
    ...passOn(askWithSuccess, [
      "getSmsWithBusiType",
      "getEmailVerifyCode",
      "verifySmsCode",
      "verifyEmailCode",
      "registerAccount",
      "modifyPasswordWithAccount",
    ]),
    initAcctraWithParameters: () => ({}),
    smsLoginWithParameters: signIn("smsLoginWithParameters"),
    thirdLoginWithParameters: signIn("thirdLoginWithParameters"),
    creditLogin: signIn("creditLogin"),
    accountLogin: async (args) => withoutSecret(await askWithSuccess("accountLogin", args)),

    async autoLoginWithParameters() {
      const account = await keptAccount.read();
      if (!account) return { code: 1, error: "Nobody has signed in here" };
      const answer = await link.connected(autoLoginWithin).then(
        () => ask("autoLoginWithParameters", { signin: account.signin }),
        () => plain("The service cannot be reached"),
      );
      if (answer.code === -1) {
        // The next connection signs in. If the service refuses, the user is signed out.
        presence.signIn = { account };
        // The user may have entered a name since then.
        return { ...account.user, isNewUser: false, code: 0 };
      }
      if (answer.code !== 0) void keptAccount.forget(account);
      return withoutSecret(answer);
    },

    async anonymousLogin(args) {
      const answer = await askWithSuccess("anonymousLogin", args);
      if (answer.success === true) presence.signIn = { guest: args };
      return answer;
    },
    /**
     * A guest may leave while offline. Calls made just before, such as ending the meeting, are answered only while the
     * guest can still sign in, so the sign-out comes last.
     */
    anonymousLogout(args) {
      const { signIn } = presence;
      ask("anonymousLogout", args)
        .catch((error) => console.error('"anonymousLogout" failed:', error))
        .finally(() => {
          if (presence.signIn === signIn) presence.signOut();
        });
      return null;
    },
    /**
     * Sends the secret along and stores it until the service has received it: otherwise, without a connection, the
     * sign-in would stay valid.
     */
    logoutWithParameters(args) {
      const account = presence.signIn && "account" in presence.signIn ? presence.signIn.account : undefined;
      if (!account) return signOut("logoutWithParameters")(args);
      const { signin } = account;
      presence.signOut();
      void keptAccount.renewed(account).then(keptAccount.forget);
      void keptAccount.leave(signin);
      link.call("portix_acctra", "logoutWithParameters", { ...args, signin }).then(keptAccount.hasLeft, () => {
        console.error("The service hears of the sign-out when it can be reached again");
      });
      return null;
    },
  };
}
