// Server articles and comments can hold any date and any URL.
import { httpUrl, parseUrl } from '#/services/lib/index.ts';

type DateValue = number | string | null | undefined;

function formatDate(value: DateValue, options?: Intl.DateTimeFormatOptions): string {
  const date = new Date(value ?? Number.NaN);
  return Number.isNaN(date.getTime()) ? '' : date.toLocaleDateString(undefined, options);
}

export const formatJournalDate = (value: DateValue): string =>
  formatDate(value, { day: 'numeric', month: 'long', year: 'numeric' }) || 'Kelumi Journal';

/** Empty for an invalid date. */
export const formatCommentDate = (value: DateValue): string => formatDate(value);

/** The absolute URL of a picture, if it is an http or https URL or a path on this site. */
export const pictureUrl = (url: string | null | undefined): string | undefined =>
  url ? httpUrl(parseUrl(url, document.baseURI)?.href) : undefined;
