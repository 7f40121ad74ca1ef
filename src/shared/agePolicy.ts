const ADULT_AGE = 18;

/** The age in whole years on the UTC date of `today`. Null if `value` is not a valid "YYYY-MM-DD" date, or is in the future. */
export function getAgeFromBirthDate(value: unknown, today = new Date()): number | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})$/.exec(String(value ?? '').trim());
  if (!match) return null;
  const [year, month, day] = match.slice(1).map(Number) as [number, number, number];
  const date = new Date(Date.UTC(year, month - 1, day));
  const exists = date.getUTCFullYear() === year && date.getUTCMonth() === month - 1 && date.getUTCDate() === day;
  if (year < 1900 || !exists) return null;

  const passed = [today.getUTCFullYear() - year, today.getUTCMonth() + 1 - month, today.getUTCDate() - day] as const;
  const beforeBirthday = passed[1] < 0 || (passed[1] === 0 && passed[2] < 0);
  const age = passed[0] - (beforeBirthday ? 1 : 0);
  return age < 0 ? null : age;
}

export function isAdultBirthDate(value: unknown, today = new Date()): boolean {
  return (getAgeFromBirthDate(value, today) ?? 0) >= ADULT_AGE;
}
