import type { UploadCard } from '#/services/state/publishing.ts';
import type { MediaKind, SeriesInfo } from '#/shared/wire/posts.ts';

export type PostType = UploadCard['type'];

/** What the wizard hands to `publishPost`. */
export interface PublishPayload {
  type: PostType;
  caption: string;
  /** Local URLs, in publishing order. */
  mediaUrls: string[];
  /** "video" whenever the first item is one. */
  mediaType: MediaKind;
  /** The first item's preview frame, used if no better poster can be made. */
  posterUrl?: string;
  location: string;
  isEcommerce: boolean;
  /** Naira, as typed. */
  ecommercePrice?: string;
  allowSoundReuse: boolean;
  seriesInfo?: SeriesInfo;
  categories: string[];
  category: string;
}

/** Pages on plain http have no `randomUUID`. */
export const randomToken = (): string => crypto.randomUUID?.() ?? `${Date.now()}_${Math.random().toString(36).slice(2)}`;
