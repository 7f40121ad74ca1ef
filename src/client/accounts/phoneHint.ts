/** The hint for a phone number that no account is found by: one without its country code, or with the zero that +234 replaces. */
export const phoneHint = (identifier: string) =>
  /^\s*(\+234[\s(]*0|(?!00)\d[\d\s().-]{6,}$)/.test(identifier) && 'Start with the country code, as in +234 803 123 4567.';
