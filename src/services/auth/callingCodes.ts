/** The celebration for a new phone number: its country, or "Kelumi" if the country is unknown. */
export interface PhoneCelebration {
  /**
   * When false, the three nullable fields below are set; when true, they are all null.
   */
  isFallback: boolean;
  countryName: string;
  isoCode: string | null;
  callingCode: string | null;
  emojiFlag: string | null;
  phrase: string;
  /** "high" when the user's location also names the country. */
  confidence: 'high' | 'phone_primary' | 'fallback';
}

/**
 * A row of `ROWS` with its region and the derived fields filled in.
 */
export interface CallingCode {
  /** "+" and digits. No code is a prefix of another. */
  code: string;
  /** The ISO code, which the forms display. */
  flag: string;
  /**
   * Holds the same value as `flag`. `detectPhoneCountry` looks for this one in the user's
   * location.
   */
  isoCode: string;
  /**
   * Derived from the ISO code by shifting each capital letter to its regional indicator. For "NG",
   * "N" is 78, and 78 - 65 = 13 gives 0x1f1e6 + 13 = 0x1f1f3; "G" gives 0x1f1ec. Lower-case
   * letters would land on other characters.
   */
  emojiFlag: string;
  name: string;
  region: string;
  /**
   * Null makes the entry a "fallback" one, and `detectPhoneCountry` then treats its numbers like
   * those of an unknown country.
   */
  celebrationPhrase: string | null;
  language?: string;
  /** "fallback" for territories that can be selected but have no celebration phrase. */
  validationStatus: 'approved' | 'fallback';
}

/**
 * The fields are told apart by position, so a language can only be given after a phrase. A row
 * without a phrase is a territory that can be selected but is not celebrated.
 */
type Row = [code: string, isoCode: string, name: string, celebrationPhrase?: string, language?: string];

/**
 * Each key becomes the `region` of its rows. Lookups take the first code that the number starts
 * with, so a new code must not be a prefix of a listed one: "+26" would compete with "+260" to
 * "+269". The order here is also the order of `COUNTRY_CALLING_CODES`, whose first entry is
 * expected to be Nigeria.
 */
const ROWS: Record<string, Row[]> = {
  'West Africa': [
    ['+234', 'NG', 'Nigeria', 'Naija no dey carry last!', 'Nigerian Pidgin'],
    ['+233', 'GH', 'Ghana', 'Ghana dey be!', 'Ghanaian Pidgin'],
    ['+221', 'SN', 'Senegal', 'Teranga!', 'Wolof / French'],
    ['+225', 'CI', "Côte d'Ivoire", 'On est ensemble!', 'French'],
    ['+237', 'CM', 'Cameroon', "Impossible n'est pas camerounais!", 'French'],
    ['+223', 'ML', 'Mali', 'Mali ka here!', 'Bambara'],
    ['+226', 'BF', 'Burkina Faso', 'La patrie ou la mort, nous vaincrons!', 'French'],
    ['+224', 'GN', 'Guinea', 'Guinée, ça va aller!', 'French'],
    ['+232', 'SL', 'Sierra Leone', 'Aw di bodi!', 'Krio'],
    ['+231', 'LR', 'Liberia', 'Love, Liberty, Unity!', 'English'],
    ['+220', 'GM', 'The Gambia', 'Gambia Smiling Coast!', 'English'],
    ['+238', 'CV', 'Cabo Verde', 'Força Cabo Verde!', 'Portuguese'],
    ['+245', 'GW', 'Guinea-Bissau', 'Viva Guiné-Bissau!', 'Portuguese'],
    ['+222', 'MR', 'Mauritania', 'موريتانيا إلى الأمام!', 'Arabic'],
    ['+228', 'TG', 'Togo', 'Togo debout!', 'French'],
    ['+229', 'BJ', 'Benin', 'Fraternité, Justice, Travail!', 'French'],
    ['+227', 'NE', 'Niger', 'Fraternité, Travail, Progrès!', 'French'],
  ],
  'East Africa': [
    ['+254', 'KE', 'Kenya', 'Kenya ni home!', 'Swahili / English'],
    ['+256', 'UG', 'Uganda', 'Uganda, we move!', 'English'],
    ['+255', 'TZ', 'Tanzania', 'Tanzania daima!', 'Swahili'],
    ['+250', 'RW', 'Rwanda', 'Rwanda Nziza!', 'Kinyarwanda'],
    ['+257', 'BI', 'Burundi', 'Burundi, igihugu cacu!', 'Kirundi'],
    ['+251', 'ET', 'Ethiopia', 'Ethiopia, ኢትዮጵያ ትቅደም!', 'Amharic / English'],
    ['+211', 'SS', 'South Sudan', 'South Sudan, we rise!', 'English'],
    ['+252', 'SO', 'Somalia', 'Soomaaliyeey toosoo!', 'Somali'],
    ['+253', 'DJ', 'Djibouti', 'Djibouti, unité!', 'French'],
    ['+291', 'ER', 'Eritrea', 'Ertra! Ertra! Ertra!', 'Tigrinya'],
    ['+248', 'SC', 'Seychelles', 'Sesel, mon pei!', 'Seychellois Creole'],
    ['+230', 'MU', 'Mauritius', 'Mauritius, one nation!', 'English'],
    ['+269', 'KM', 'Comoros', 'Unité, Solidarité, Développement!', 'French'],
    ['+261', 'MG', 'Madagascar', 'Tanindrazana!', 'Malagasy'],
  ],
  'Central Africa': [
    ['+243', 'CD', 'DR Congo', 'Article 15!', 'French / Lingala'],
    ['+242', 'CG', 'Republic of Congo', 'Vive le Congo!', 'French'],
    ['+241', 'GA', 'Gabon', 'La Concorde!', 'French'],
    ['+236', 'CF', 'Central African Republic', 'Unité, Dignité, Travail!', 'French'],
    ['+235', 'TD', 'Chad', 'Unité, Travail, Progrès!', 'French'],
    ['+240', 'GQ', 'Equatorial Guinea', 'Unidad, Paz, Justicia!', 'Spanish'],
    ['+239', 'ST', 'São Tomé & Príncipe', 'Unidade, Disciplina, Trabalho!', 'Portuguese'],
  ],
  'Southern Africa': [
    ['+27', 'ZA', 'South Africa', 'Local is lekker!', 'South African English / Afrikaans'],
    ['+260', 'ZM', 'Zambia', 'One Zambia, One Nation!', 'English'],
    ['+263', 'ZW', 'Zimbabwe', 'One Zimbabwe, One Nation!', 'English'],
    ['+267', 'BW', 'Botswana', 'Pula!', 'Setswana'],
    ['+264', 'NA', 'Namibia', 'Unity, Liberty, Justice!', 'English'],
    ['+258', 'MZ', 'Mozambique', 'Viva Moçambique!', 'Portuguese'],
    ['+244', 'AO', 'Angola', 'Viva Angola!', 'Portuguese'],
    ['+265', 'MW', 'Malawi', 'Malawi, the Warm Heart of Africa!', 'English'],
    ['+266', 'LS', 'Lesotho', 'Khotso, Pula, Nala!', 'Sesotho'],
    ['+268', 'SZ', 'Eswatini', 'Siyinqaba!', 'siSwati'],
  ],
  'North Africa': [
    ['+20', 'EG', 'Egypt', 'تحيا مصر! — Tahya Masr!', 'Arabic'],
    ['+212', 'MA', 'Morocco', 'Dima Maghrib!', 'Moroccan Darija'],
    ['+213', 'DZ', 'Algeria', "One, Two, Three — Viva l'Algérie!", 'English / French'],
    ['+216', 'TN', 'Tunisia', 'Dima Tounes!', 'Tunisian Arabic'],
    ['+218', 'LY', 'Libya', 'ليبيا حرة! — Libya Hurra!', 'Arabic'],
    ['+249', 'SD', 'Sudan', 'السودان بخير! — Al-Sudan Bikhair!', 'Arabic'],
  ],
  'Island / Territory': [
    ['+262', 'RE', 'Réunion/Mayotte'],
    ['+290', 'SH', 'Saint Helena, Ascension and Tristan da Cunha'],
  ],
};

/** Converts an ISO code such as "NG" to its flag emoji. */
const flagOf = (isoCode: string): string => isoCode.replace(/./g, (letter) => String.fromCodePoint(0x1f1e6 - 65 + letter.charCodeAt(0)));

/**
 * Flattens the regions into one list in the order of `ROWS`. A missing phrase becomes null, while
 * a missing language stays undefined.
 */
export const COUNTRY_CALLING_CODES: readonly CallingCode[] = Object.entries(ROWS).flatMap(([region, rows]) =>
  rows.map(([code, isoCode, name, celebrationPhrase = null, language]) => ({
    code,
    flag: isoCode,
    isoCode,
    emojiFlag: flagOf(isoCode),
    name,
    region,
    celebrationPhrase,
    language,
    validationStatus: celebrationPhrase ? 'approved' : 'fallback',
  })),
);

/** Sorted by calling code, as the forms list them. */
export const AFRICAN_COUNTRY_CODES: readonly CallingCode[] = [...COUNTRY_CALLING_CODES].sort((a, b) => (a.code < b.code ? -1 : 1));

/**
 * One shared object, returned for every number without a celebrated country, so callers must not
 * modify it.
 */
const FALLBACK_PHONE_CELEBRATION: PhoneCelebration = {
  isFallback: true,
  countryName: 'Kelumi',
  isoCode: null,
  callingCode: null,
  emojiFlag: null,
  phrase: 'Account Verified!',
  confidence: 'fallback',
};

/** Strips spaces, hyphens, parentheses and dots. */
export const barePhone = (phone: string): string => phone.replace(/[\s\-().]/g, '');

/** Prefixes the selected calling code, unless the number already starts with "+". */
export function composeAfricanPhoneNumber(number: string, callingCode: string): string {
  // "0801 (234)" with "+234" becomes "0801234", loses its leading zero and ends as "+234801234".
  // Empty input stays empty, so that a blank field does not turn into a bare calling code.
  const bare = barePhone(number);
  return !bare || bare.startsWith('+') ? bare : callingCode + bare.replace(/^0+/, '');
}

/** The reverse of `composeAfricanPhoneNumber`, to prefill a form. A number with an unlisted calling code stays whole. */
export function splitPhoneNumber(phone: string | null | undefined): { callingCode: string; number: string } {
  const bare = barePhone(phone ?? '');
  // At most one code can match, because none is a prefix of another.
  const callingCode = COUNTRY_CALLING_CODES.find(({ code }) => bare.startsWith(code))?.code;
  // "+27821" gives "+27" and "821". "+1555" matches nothing, so it stays whole beside the default
  // "+234", and composing the two returns "+1555" again because of its "+". Null gives the default
  // code and an empty number.
  return { callingCode: callingCode ?? '+234', number: bare.slice(callingCode?.length ?? 0) };
}

/**
 * The number alone decides the country; the location can only raise the confidence. A number in
 * national form, such as "0801234567", therefore gets the fallback even when the location is
 * "Lagos, Nigeria".
 */
export function detectPhoneCountry(phone: string | null | undefined, location?: string | null): PhoneCelebration {
  // Separators go first, so that the international prefix "00" is found at the start: "00234-801"
  // becomes "00234801" and then "+234801".
  const number = barePhone(phone ?? '').replace(/^00/, '+');
  const country = COUNTRY_CALLING_CODES.find(({ code }) => number.startsWith(code));
  // Covers both an unlisted code, such as "+1", and a listed territory without a phrase, such as
  // "+262".
  if (!country?.celebrationPhrase) return FALLBACK_PHONE_CELEBRATION;
  const { name, isoCode, code, emojiFlag, celebrationPhrase } = country;
  const place = location ?? '';
  // The country's name may appear anywhere in the location, in any case, but the two-letter ISO
  // code must stand as a word of its own. "Lagos, NG" confirms Nigeria, while the "ng" in "Songs"
  // does not. An absent location is an empty string here and confirms nothing.
  const isNamed = place.toLowerCase().includes(name.toLowerCase()) || new RegExp(`\\b${isoCode}\\b`, 'i').test(place);
  return {
    isFallback: false,
    countryName: name,
    isoCode,
    callingCode: code,
    emojiFlag,
    phrase: celebrationPhrase,
    confidence: isNamed ? 'high' : 'phone_primary',
  };
}
