/** The number as "+" and 7 to 15 digits, or the empty text. No country code is ever guessed. */
export function normalizePhoneNumber(phone: string): string {
  const digits = phone.trim().replace(/[\s\-().]/g, '');
  if (/^\+\d{7,15}$/.test(digits)) return digits;
  return /^00\d{7,15}$/.test(digits) ? `+${digits.slice(2)}` : '';
}

/** The texts under which a number may be stored, in the order to try. */
export function getPhoneLookupVariants(phone: string): string[] {
  return [...new Set([normalizePhoneNumber(phone), phone.trim()])].filter(Boolean);
}
