/** Returns "+" and 7 to 15 digits, or "" if the number is not in international format. Never guesses a country code. */
export function normalizePhoneNumber(phone: string): string {
  const digits = phone.trim().replace(/[\s\-().]/g, '');
  if (/^\+\d{7,15}$/.test(digits)) return digits;
  return /^00\d{7,15}$/.test(digits) ? `+${digits.slice(2)}` : '';
}

/** The forms in which a number may be stored, in lookup order. */
export function getPhoneLookupVariants(phone: string): string[] {
  return [...new Set([normalizePhoneNumber(phone), phone.trim()])].filter(Boolean);
}
