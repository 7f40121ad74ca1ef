type Area = 'local' | 'session';

export interface Stored<Value> {
  read(): Value;
  /** False when the browser refused, for want of space or of permission. */
  write(value: Value): boolean;
  remove(): void;
}

/** Even naming the storage throws where the browser forbids it. */
function attempt<Result>(area: Area, use: (storage: Storage) => Result): Result | undefined {
  try {
    return use(area === 'local' ? window.localStorage : window.sessionStorage);
  } catch {
    return undefined;
  }
}

/** Text under a key; the empty text when there is none. */
export function storedText(key: string, area: Area = 'local'): Stored<string> {
  return {
    read: () => attempt(area, (storage) => storage.getItem(key)) ?? '',
    write: (value) => attempt(area, (storage) => storage.setItem(key, value) === undefined) ?? false,
    remove: () => void attempt(area, (storage) => storage.removeItem(key)),
  };
}

/** JSON under a key. What is missing, broken or fails the check reads as the fallback. */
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
