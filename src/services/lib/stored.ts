type Area = 'local' | 'session';

export interface Stored<Value> {
  read(): Value;
  /** Returns false if storage is full or blocked. */
  write(value: Value): boolean;
  remove(): void;
}

/** Even reading `window.localStorage` throws when storage is blocked. */
function attempt<Result>(area: Area, use: (storage: Storage) => Result): Result | undefined {
  try {
    return use(area === 'local' ? window.localStorage : window.sessionStorage);
  } catch {
    return undefined;
  }
}

/** The keys that start with `prefix`. */
export const storedKeys = (prefix = '', area: Area = 'local'): string[] =>
  (attempt(area, Object.keys) ?? []).filter((key) => key.startsWith(prefix));

/** A string in browser storage. A missing value reads as "". */
export function storedText(key: string, area: Area = 'local'): Stored<string> {
  return {
    read: () => attempt(area, (storage) => storage.getItem(key)) ?? '',
    write: (value) => attempt(area, (storage) => storage.setItem(key, value) === undefined) ?? false,
    remove: () => void attempt(area, (storage) => storage.removeItem(key)),
  };
}

/** JSON in browser storage. A value that is missing, malformed or fails `check` reads as `fallback`. */
export function storedJson<Value>(
  key: string,
  check: (value: unknown) => value is Value,
  fallback: Value,
  area: Area = 'local',
): Stored<Value> {
  const text = storedText(key, area);
  return {
    read: () => {
      try {
        const value: unknown = JSON.parse(text.read());
        return check(value) ? value : fallback;
      } catch {
        return fallback;
      }
    },
    write: (value) => text.write(JSON.stringify(value)),
    remove: text.remove,
  };
}

const isTextList = (value: unknown): value is string[] => Array.isArray(value) && value.every((entry) => typeof entry === 'string');

/** A list of strings in browser storage. */
export const storedList = (key: string, fallback: string[] = []): Stored<string[]> => storedJson(key, isTextList, fallback);
