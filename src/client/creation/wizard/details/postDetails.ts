// What the user enters in the details step, its checks, and the payload built from it.
import type { SeriesInfo } from '#/shared/wire/posts.ts';
import { type PostType, type PublishPayload, randomToken } from '../../publish/payload.ts';
import type { WizardMediaItem } from '../selection.ts';
import type { ExistingSeries } from './series.ts';

export interface PostDetails {
  caption: string;
  /** For a status of several items. Keyed by URL, so that a write-up follows its item when the selection changes. */
  writeUps: Record<string, string>;
  location: string;
  categories: string[];
  isSeries: boolean;
  /** Undefined for a new series. */
  existingSeries?: ExistingSeries;
  seriesTitle: string;
  totalEpisodes: number;
  episodeNumber: number;
  hasNextTitle: boolean;
  nextTitle: string;
  isBrandPost: boolean;
  isSponsoredPost: boolean;
  isEcommerce: boolean;
  price: string;
  allowSoundReuse: boolean;
}

export const NO_DETAILS: PostDetails = {
  caption: '',
  writeUps: {},
  location: '',
  categories: [],
  isSeries: false,
  seriesTitle: '',
  totalEpisodes: 3,
  episodeNumber: 1,
  hasNextTitle: true,
  nextTitle: '',
  isBrandPost: false,
  isSponsoredPost: false,
  isEcommerce: false,
  price: '',
  allowSoundReuse: false,
};

export interface DetailsProps {
  details: PostDetails;
  onChange(change: Partial<PostDetails>): void;
}

export const hasWriteUps = (type: PostType, items: WizardMediaItem[]): boolean => type === 'status' && items.length > 1;

/** The first item shows the caption until it has a write-up of its own. */
export const writeUpsOf = (items: WizardMediaItem[], { writeUps, caption }: PostDetails): string[] =>
  items.map(({ url }, index) => writeUps[url] ?? (index === 0 ? caption : ''));

/** One amount above 0, with optional thousands commas and kobo. The server drops every other character, and would read "5k" as 5. */
const PRICE = /^(?=.*[1-9])₦? ?(\d{1,12}|\d{1,3}(,\d{3}){1,3})(\.\d{1,2})?$/;

function seriesOf(type: PostType, details: PostDetails) {
  if (!details.isSeries || type === 'status') return undefined;
  const { existingSeries, seriesTitle, totalEpisodes } = details;
  return existingSeries ?? { seriesId: undefined, seriesTitle: seriesTitle.trim(), totalEpisodes };
}

/** Why the post cannot be published as it is, if there is a reason. */
export function refusalOf(type: PostType, details: PostDetails): string | undefined {
  const { episodeNumber, isEcommerce, price } = details;
  const series = seriesOf(type, details);
  if (series && !series.seriesTitle) return 'Enter a title for your series.';
  if (series && !(Number.isInteger(episodeNumber) && Number.isInteger(series.totalEpisodes) && episodeNumber <= series.totalEpisodes))
    return 'Episode number must be within the series episode count.';
  if (isEcommerce && !PRICE.test(price.trim())) return 'Enter the price as one number above 0, such as 5,000.';
}

function seriesInfoOf(type: PostType, details: PostDetails): SeriesInfo | undefined {
  const series = seriesOf(type, details);
  if (!series) return undefined;
  const { seriesId = `series_${randomToken()}`, seriesTitle, totalEpisodes } = series;
  const { episodeNumber, hasNextTitle, nextTitle } = details;
  const nextReelTitle = (hasNextTitle && nextTitle.trim()) || undefined;
  return { seriesId, seriesTitle, episodeNumber, totalEpisodes, isSeriesContent: true, nextReelTitle };
}

export function buildPublishPayload(type: PostType, items: WizardMediaItem[], details: PostDetails): PublishPayload {
  const { caption, location, isEcommerce, price, allowSoundReuse } = details;
  const [cover] = items;
  const categories = type === 'reels' ? details.categories : [];
  const writeUps = writeUpsOf(items, details).map((text) => text.trim());
  return {
    type,
    // A post has one caption, so the write-ups are joined.
    caption: hasWriteUps(type, items) ? writeUps.filter(Boolean).join('\n\n') : caption,
    mediaUrls: items.map(({ url }) => url),
    mediaType: cover?.type === 'video' ? 'video' : items.length > 1 ? 'carousel' : 'image',
    posterUrl: cover?.posterUrl,
    location,
    isEcommerce,
    ecommercePrice: isEcommerce ? price : undefined,
    allowSoundReuse,
    seriesInfo: seriesInfoOf(type, details),
    categories,
    category: categories[0] ?? 'General',
  };
}
