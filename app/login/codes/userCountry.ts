import { KvLocalPlugin } from "../../bridges/KvLocalPlugin";
import { KVCountryManager, type KVCountryModel } from "../../core/countries/KVCountryManager";
import { LocalStorage } from "../../core/preferences/LocalStorage";

/** Stores the country that the user chose last. */
export const countryKey = "loginCountry";

/** The country that the user chose last, or else his own. */
export async function userCountry(): Promise<KVCountryModel | undefined> {
  const countryCode =
    (await LocalStorage.get(countryKey)) ||
    (await KvLocalPlugin.getCountryCode()) ||
    countryOfLanguage() ||
    (await countryOfZone());
  return countryCode ? KVCountryManager.countryModel(countryCode) : undefined;
}

/** The country of the device's time zone. Old versions of Firefox do not know the zones of countries. */
async function countryOfZone(): Promise<string | undefined> {
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions();
  const countries = await KVCountryManager.getCountryList();
  return countries.find(({ country_code }) => zonesOf(country_code).includes(timeZone))?.country_code;
}

function zonesOf(country: string): readonly string[] {
  // TypeScript does not know them yet. Other browsers had the property before they had the method.
  type Zones = { getTimeZones?: () => string[]; timeZones?: string[] };
  const locale: Intl.Locale & Zones = new Intl.Locale("und", { region: country });
  return locale.getTimeZones?.() ?? locale.timeZones ?? [];
}

/** "en-US" is ignored, because browsers in China report it, too. */
function countryOfLanguage(): string | undefined {
  const { baseName, region } = new Intl.Locale(navigator.language).maximize();
  return baseName === "en-Latn-US" ? undefined : region;
}
