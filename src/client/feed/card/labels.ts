import { formatHandle, formatNaira } from '#/services/lib/index.ts';

/** 999, 1.0k, 1250.0k: never switches to millions, so that all counts on a card use the same unit. */
export const formatEngagement = (count: number): string => (count < 1000 ? String(count) : `${(count / 1000).toFixed(1)}k`);

/** Coerces a view count to a non-negative integer. */
export const countViews = (views: unknown): number => Math.max(0, Math.floor(Number(views) || 0));

export interface PromoteLabel {
  label: string;
  goal: string;
}

const PROMOTE_LABELS: [PromoteLabel, ...PromoteLabel[]] = [
  { label: 'Get more tips', goal: 'tips' },
  { label: 'boost post', goal: 'reach' },
  { label: 'Get more engagement', goal: 'followers' },
];

/** Derived from the id, so that a post always gets the same label. */
export function choosePromoteLabel(postId: string): PromoteLabel {
  let sum = 0;
  for (let index = 0; index < postId.length; index += 1) sum += postId.charCodeAt(index);
  return PROMOTE_LABELS[sum % PROMOTE_LABELS.length] ?? PROMOTE_LABELS[0];
}

/** The handle as shown; falls back to the id. */
export const cardHandle = ({ username, id }: { username?: string; id?: string }): string => formatHandle(username || id || 'user');

/** The server sends a number of naira, as text; demo posts have a ready label such as "15k". */
export function priceLabel(price: string | undefined): string {
  const text = (price || '50').replace(/^₦/, '');
  return Number.isFinite(Number(text)) ? formatNaira(Number(text)) : `₦${text}`;
}
