import { storedJson } from '#/services/lib/index.ts';

const isTextList = (value: unknown): value is string[] => Array.isArray(value) && value.every((entry) => typeof entry === 'string');

export const storedList = (key: string, fallback: string[] = []) => storedJson(key, isTextList, fallback);

/** Removes the entry, or puts it first if the list lacks it. */
export const toggled = (list: string[], entry: string): string[] =>
  list.includes(entry) ? list.filter((other) => other !== entry) : [entry, ...list];
