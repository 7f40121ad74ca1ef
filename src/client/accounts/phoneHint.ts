/** The hint for a phone number without its country code, which no account is found by. */
export const phoneHint = (identifier: string) => /^\s*0[\d\s().-]+$/.test(identifier) && 'Start with the country code, such as +234.';
