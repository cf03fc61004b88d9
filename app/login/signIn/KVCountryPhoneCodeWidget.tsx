import { pickOne } from "../../components/pages/PickOnePage";
import { KVCountryManager } from "../../core/countries/KVCountryManager";
import { KVRouter } from "../../core/navigation/KVRouter";
import { loadLate } from "../../core/navigation/loadLate";
import { getLocale, KVLocale } from "../../core/texts/KVLocale";
import type { PhoneLogin } from "./PhoneLogin";

/** Lets the user choose the country of his phone number. */
export async function chooseCountry(login: PhoneLogin): Promise<void> {
  const countries = await loadLate(KVCountryManager.getCountryList);
  if (!countries) return;
  // The file follows the English names.
  const [name, order] = KVLocale.of().isZh ? (["cn", "zh"] as const) : (["en", "en"] as const);
  const sorted = [...countries].sort((a, b) => a[name].localeCompare(b[name], order));
  KVRouter.push(
    pickOne({
      title: getLocale("Meeting_select_zone"),
      rows: sorted.map((country) => ({
        key: country.country_code,
        label: `+${country.phone_code}`,
        name: country[name],
      })),
      chosen: login.country.countryCode,
      onPick: ({ key: countryCode, label: phoneCode }) => login.chooseCountry({ countryCode, phoneCode }),
    }),
  );
}
