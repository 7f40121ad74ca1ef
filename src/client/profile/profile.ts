import { copyText, formatHandle, httpUrl, notify } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { profileLink } from '#/services/state/profileLinks.ts';

/** The account that the profile page shows. An unset text is empty. */
export interface Profile extends CreatorProfile {
  category: string;
  website: string;
  videoAvatarUrl: string;
  bannerUrl: string;
  headerVideoUrl: string;
  audioIntroUrl: string;
  /** Seconds. */
  audioIntroDuration: number;
  themePreset: string;
  buttonStyle: string;
}

export type ProfileSource = { [Field in keyof Profile]?: Profile[Field] | null };

/** Reads a card, an account or a public profile. */
export const toProfile = (source: ProfileSource): Profile => ({
  id: source.id ?? '',
  name: source.name ?? '',
  username: formatHandle(source.username),
  avatar: source.avatar ?? '',
  isVerified: source.isVerified ?? false,
  location: source.location ?? '',
  bio: source.bio ?? '',
  followers: source.followers || '0',
  totalTipped: source.totalTipped ?? 0,
  category: source.category?.trim() ?? '',
  website: source.website?.trim() ?? '',
  videoAvatarUrl: source.videoAvatarUrl ?? '',
  bannerUrl: source.bannerUrl ?? '',
  headerVideoUrl: source.headerVideoUrl ?? '',
  audioIntroUrl: source.audioIntroUrl ?? '',
  audioIntroDuration: source.audioIntroDuration ?? 0,
  themePreset: source.themePreset || 'default',
  buttonStyle: source.buttonStyle || 'solid',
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
