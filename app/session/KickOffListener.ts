import { getLocale } from "../core/texts/KVLocale";

/** Why the service has signed the user out. */
export interface KickOff {
  code: number;
  description: string;
}

export const KickOffListener = {
  getKickOffMessage({ code, description }: KickOff): string {
    if (code === 100) return getLocale("Login_another_device");
    if (code === 1003 || code === 1005) return getLocale("Please_contact_customer_service");
    return description;
  },
};
