import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { KVLogger } from "../log/KVLogger";

/** One country in countries.json. */
interface CountryEntry {
  country_code: string;
  phone_code: number;
  /** Its names in Chinese and English. */
  cn: string;
  en: string;
  /** How many digits a phone number may have, as in "7,8". */
  len: string;
  hasLength: number;
}

export interface KVCountryModel {
  countryCode: string;
  /** With its plus sign: "+86". */
  phoneCode: string;
  lengths: number[];
  hasLength: number;
  /** Its index in the list. */
  index: number;
}

export const KVCountryManager = {
  async getCountryList(): Promise<readonly CountryEntry[]> {
    return (await import("./countries.json")).default;
  },

  /** The device's country; China if unknown. */
  async getCountryCode(): Promise<string> {
    const code = await KvLocalPlugin.getCountryCode();
    KVLogger.logInfo(`getCountryCode : ${code}`);
    return code || "CN";
  },

  async countryModel(countryCode: string): Promise<KVCountryModel | undefined> {
    const countries = await KVCountryManager.getCountryList();
    const index = countries.findIndex(({ country_code }) => country_code === countryCode);
    const country = countries[index];
    if (!country) return undefined;
    const { phone_code, len, hasLength } = country;
    return { countryCode, phoneCode: `+${phone_code}`, lengths: len.split(",").map(Number), hasLength, index };
  },
};
