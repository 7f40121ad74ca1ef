// Server articles and comments can hold any date and any URL.
import { httpUrl, parseUrl } from '#/services/lib/index.ts';

type DateValue = number | string | null | undefined;

/** Names the month, because readers take 12/9 for different days. */
function formatDate(value: DateValue, month: 'long' | 'short'): string {
  const date = new Date(value ?? Number.NaN);
  return Number.isNaN(date.getTime()) ? '' : date.toLocaleDateString(undefined, { day: 'numeric', month, year: 'numeric' });
}

export const formatJournalDate = (value: DateValue): string => formatDate(value, 'long') || 'Kelumi Journal';

/** Empty for an invalid date. */
export const formatCommentDate = (value: DateValue): string => formatDate(value, 'short');

/** The absolute URL of a picture, if it is an http or https URL or a path on this site. */
export const pictureUrl = (url: string | null | undefined): string | undefined =>
  url ? httpUrl(parseUrl(url, document.baseURI)?.href) : undefined;
