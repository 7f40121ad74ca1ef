import { AUDIO_NAME, IMAGE_NAME, isVideoUrl, storedText } from '#/services/lib/index.ts';
import type { FeedPost, ReelItem } from '#/services/records.ts';

/** This host's picture URLs have no file extension. */
const STOCK_PHOTO_HOST: string = (import.meta.env.VITE_STOCK_PHOTO_HOST ?? '').trim();

const isPicture = (url: string): boolean => IMAGE_NAME.test(url) || (STOCK_PHOTO_HOST !== '' && url.includes(STOCK_PHOTO_HOST));

/** A post has one media type for all its items, so the item's URL takes precedence. */
export function showsVideo({ isVideo, mediaType }: Partial<Pick<FeedPost, 'isVideo' | 'mediaType'>>, url = ''): boolean {
  // `isVideoUrl` treats every blob URL as a video.
  if (mediaType === 'image' && url.startsWith('blob:')) return false;
  return isVideoUrl(url) || ((isVideo || mediaType === 'video') && !isPicture(url));
}

/** Whether a reel begins with a video, whose sound it then offers. */
export const isReelClip = ({ mediaType, videoUrl }: Pick<ReelItem, 'mediaType' | 'videoUrl'>): boolean =>
  showsVideo({ mediaType: mediaType === 'carousel' ? 'image' : mediaType }, videoUrl);

/** URLs contain the uploaded file's name, so "claudio.jpg" must not count as audio. */
export const showsAudio = ({ mediaType }: Pick<FeedPost, 'mediaType'>, url = ''): boolean =>
  mediaType === 'audio' || AUDIO_NAME.test(url) || (url.includes('audio') && !isPicture(url));

/** CSS filters that an author can choose, by name. */
export const MEDIA_FILTERS: Partial<Record<string, string>> = {
  cyberpunk: 'hue-rotate(60deg) contrast(125%) saturate(150%)',
  vintage: 'grayscale(100%) sepia(100%) contrast(85%)',
  warm: 'sepia(30%) saturate(120%) brightness(105%)',
  cold: 'hue-rotate(180deg) brightness(95%) saturate(110%)',
  noir: 'grayscale(100%) contrast(150%) brightness(90%)',
};

const MIN_RATIO = 0.35;
const MAX_RATIO = 3;
/** The default that uploads declare without measuring, so it is treated as unknown. */
export const UNKNOWN_RATIO = 0.5625;

const isUsable = (ratio: number): boolean => ratio >= MIN_RATIO && ratio <= MAX_RATIO;
export const isPortraitRatio = (ratio: number): boolean => ratio < 0.82;

const ratioOf = (url: string) => storedText(`kelumi:media-ratio:${url}`);

/** Width divided by height as measured on this device, or 0 if unknown. */
export function storedMediaRatio(url: string): number {
  const ratio = Number(ratioOf(url).read());
  return isUsable(ratio) ? ratio : 0;
}

/** Skips blob URLs, which expire with the page, and data URLs, which contain the whole file. */
function storeMediaRatio(url: string, ratio: number): void {
  if (url && !/^(blob|data):/.test(url)) ratioOf(url).write(String(ratio));
}

const declared = (ratio: number | undefined): number | undefined => (ratio && ratio !== UNKNOWN_RATIO ? ratio : undefined);
const divided = (width?: number, height?: number): number | undefined => (width && height ? width / height : undefined);

/** Box ratios of the pictures loaded on this page, so that a remounted card does not change size. */
const measuredPictures = new Map<string, 0.75 | 1>();

/** 3:4 for portrait media, otherwise square. */
const boxFor = (ratio: number): 0.75 | 1 => (isPortraitRatio(ratio) ? 0.75 : 1);

type Sized = Pick<FeedPost, 'mediaUrls' | 'videoWidth' | 'videoHeight' | 'aspectRatio'> & {
  mediaDimensions?: { width?: number; height?: number; aspectRatio?: number }[];
};

export function chooseMediaBoxRatio(post: Sized, index: number): 0.75 | 1 {
  const url = post.mediaUrls[index] ?? '';
  const measured = measuredPictures.get(url);
  if (measured) return measured;
  const item = post.mediaDimensions?.[index];
  const isFirst = index === 0;
  const ratio =
    divided(item?.width, item?.height) ??
    (isFirst ? divided(post.videoWidth, post.videoHeight) : undefined) ??
    declared(item?.aspectRatio) ??
    (storedMediaRatio(url) || undefined) ??
    (isFirst && !item?.aspectRatio ? declared(post.aspectRatio) : undefined);
  return ratio && isUsable(ratio) ? boxFor(ratio) : 1;
}

/**
 * Records a loaded item's size and returns the new box ratio for a picture. A video's ratio is only stored for next time, so
 * that the box does not resize during playback.
 */
export function measureMedia(url: string, isClip: boolean, width: number, height: number): 0.75 | 1 | undefined {
  if (!(width > 0 && height > 0 && Number.isFinite(width / height))) return undefined;
  const ratio = Math.min(MAX_RATIO, Math.max(MIN_RATIO, width / height));
  if (isClip) {
    storeMediaRatio(url, ratio);
    return undefined;
  }
  measuredPictures.set(url, boxFor(ratio));
  return boxFor(ratio);
}
