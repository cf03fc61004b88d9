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
  const name = KVLocale.of().isZh ? "cn" : "en";
  KVRouter.push(
    pickOne({
      title: getLocale("Meeting_select_zone"),
      rows: countries.map((country) => ({
        key: country.country_code,
        label: `+${country.phone_code}`,
        name: country[name],
      })),
      chosen: login.country.countryCode,
      onPick: ({ key: countryCode, label: phoneCode }) => login.chooseCountry({ countryCode, phoneCode }),
    }),
  );
}
