/** x, y and z. */
export type Position = readonly [number, number, number];

type Check = (value: unknown) => boolean;
/**
 * The `-?` demands a check for optional members too.
 */
export type Checks<State> = { [Name in keyof State]-?: Check };

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null && !Array.isArray(value);
export const isText: Check = (value) => typeof value === 'string';
/**
 * Does not convert, so the text '5' fails, as do NaN and the infinities.
 */
export const isNumber: Check = (value) => Number.isFinite(value);
export const isTextList: Check = (value) => Array.isArray(value) && value.every(isText);
export const isTextMap: Check = (value) => isObject(value) && Object.values(value).every(isText);
export const isPosition: Check = (value) => Array.isArray(value) && value.length === 3 && value.every(isNumber);

/** Replaces missing and wrongly typed members by those of `defaults`. */
export function complete<State extends object>(stored: unknown, defaults: State, checks: Checks<State>): State {
  if (!isObject(stored)) return { ...defaults };
  // Members without a check are kept. hasOwn ignores inherited names, so a stored `toString` is
  // not mistaken for a checked one.
  const isValid = ([name, value]: [string, unknown]) => !Object.hasOwn(checks, name) || checks[name as keyof State](value);
  // The stored members come last and win; a rejected one is filtered out, which lets the default
  // show through.
  return { ...defaults, ...Object.fromEntries(Object.entries(stored).filter(isValid)) };
}
