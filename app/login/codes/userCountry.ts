import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { KVCountryManager, type KVCountryModel } from "../../core/countries/KVCountryManager";
import { LocalStorage } from "../../core/preferences/LocalStorage";

/** Stores the country that the user chose last. */
export const countryKey = "loginCountry";

/** The country that the user chose last, or else his own. */
export async function userCountry(): Promise<KVCountryModel | undefined> {
  const countryCode = (await LocalStorage.get(countryKey)) || (await KvLocalPlugin.getCountryCode()) || ownCountry();
  return countryCode ? KVCountryManager.countryModel(countryCode) : undefined;
}

/** The country of the browser's language. "en-US" is ignored, because browsers in China report it, too. */
function ownCountry(): string | undefined {
  const { baseName, region } = new Intl.Locale(navigator.language).maximize();
  return baseName === "en-Latn-US" ? undefined : region;
}
