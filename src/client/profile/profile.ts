import { copyText, httpUrl, notify } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { profileLink } from '#/services/state/appLinks.ts';
import { type CardFields, toCardFields } from '#/services/state/profileUpdated.ts';

/** The account that the profile page shows. An unset text is empty. */
export type Profile = Omit<CreatorProfile, keyof CardFields> & CardFields;

export type ProfileSource = { [Field in keyof Profile]?: Profile[Field] | null };

/** Reads a card, an account or a public profile. */
export const toProfile = (source: ProfileSource): Profile => ({
  ...toCardFields(source),
  id: source.id ?? '',
  name: source.name ?? '',
  username: source.username ?? '',
  isVerified: source.isVerified ?? false,
  followers: source.followers || '0',
  totalTipped: source.totalTipped ?? 0,
});

/** The link for a website as its owner typed it. Undefined unless it is, or can be read as, an http or https URL. */
export function websiteUrl(website: string): string | undefined {
  const hasScheme = /^[a-z][a-z0-9+.-]*:(?!\d+(\/|$))/i.test(website);
  return httpUrl(hasScheme ? website : `https://${website}`);
}

export const withoutScheme = (url: string): string => url.replace(/^https?:\/\//i, '').replace(/\/$/, '');

export async function copyProfileLink(username: string): Promise<void> {
  const link = profileLink(username);
  try {
    await copyText(link);
    notify('Profile link copied to clipboard');
  } catch {
    notify(`Profile link: ${link}`, 'info');
  }
}
