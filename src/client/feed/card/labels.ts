/** 999, 1.0k, 1250.0k: always thousands, so that a card's numbers keep one measure. */
export const formatEngagement = (count: number): string => (count < 1000 ? String(count) : `${(count / 1000).toFixed(1)}k`);

/** Views as a whole number, whatever the record holds. */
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

/** The same post always asks with the same words. */
export function choosePromoteLabel(postId: string): PromoteLabel {
  let sum = 0;
  for (let index = 0; index < postId.length; index += 1) sum += postId.charCodeAt(index);
  return PROMOTE_LABELS[sum % PROMOTE_LABELS.length] ?? PROMOTE_LABELS[0];
}

interface Named {
  id?: string;
  username?: string;
}

/** How the lists of followed, muted and blocked people know an author. */
export const relationshipTarget = ({ id, username }: Named): string => id || username || '';

/** The handle as the header writes it: never empty. */
export function cardHandle({ username, id }: Named): string {
  if (username) return username.startsWith('@') ? username : `@${username}`;
  return `@${id || 'user'}`;
}
