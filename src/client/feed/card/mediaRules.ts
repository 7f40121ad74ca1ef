import { isVideoUrl, storedText } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';

/** Pictures of this host have no ending that tells them from clips. */
const STOCK_PHOTO_HOST: string = (import.meta.env.VITE_STOCK_PHOTO_HOST ?? '').trim();
const PICTURE_ENDING = /\.(jpe?g|png|webp|gif)(\?|$)/i;
const SOUND_ENDING = /\.(mp3|wav|ogg)$/i;

const isPicture = (url: string): boolean => PICTURE_ENDING.test(url) || (STOCK_PHOTO_HOST !== '' && url.includes(STOCK_PHOTO_HOST));

/** Whether an item of a post is a clip. Posts of several items have one type for all of them, so the address comes first. */
export function showsVideo({ isVideo, mediaType }: Pick<FeedPost, 'isVideo' | 'mediaType'>, url = ''): boolean {
  // The address of a local file tells nothing.
  if (mediaType === 'image' && url.startsWith('blob:')) return false;
  return isVideoUrl(url) || ((isVideo || mediaType === 'video') && !isPicture(url));
}

/** Addresses carry the name of the uploaded file, and "claudio.jpg" is a picture all the same. */
export const showsAudio = ({ mediaType }: Pick<FeedPost, 'mediaType'>, url = ''): boolean =>
  mediaType === 'audio' || SOUND_ENDING.test(url) || (url.includes('audio') && !isPicture(url));

/** Looks that an author can give to pictures and clips. */
export const MEDIA_FILTERS: Partial<Record<string, string>> = {
  cyberpunk: 'hue-rotate(60deg) contrast(125%) saturate(150%)',
  vintage: 'grayscale(100%) sepia(100%) contrast(85%)',
  warm: 'sepia(30%) saturate(120%) brightness(105%)',
  cold: 'hue-rotate(180deg) brightness(95%) saturate(110%)',
  noir: 'grayscale(100%) contrast(150%) brightness(90%)',
};

const NARROWEST = 0.35;
const WIDEST = 3;
/** What uploads declare when they have not looked. */
export const UNKNOWN_RATIO = 0.5625;

const isUsable = (ratio: number): boolean => ratio >= NARROWEST && ratio <= WIDEST;
export const isPortraitRatio = (ratio: number): boolean => ratio < 0.82;

const ratioOf = (url: string) => storedText(`kelumi:media-ratio:${url}`);

/** Width divided by height as measured on this device, 0 when it never was. */
export function storedMediaRatio(url: string): number {
  const ratio = Number(ratioOf(url).read());
  return isUsable(ratio) ? ratio : 0;
}

/** A local file's address means nothing tomorrow, and some hold the whole file. */
function storeMediaRatio(url: string, ratio: number): void {
  if (url && !/^(blob|data):/.test(url)) ratioOf(url).write(String(ratio));
}

const declared = (ratio: number | undefined): number | undefined => (ratio && ratio !== UNKNOWN_RATIO ? ratio : undefined);
const divided = (width?: number, height?: number): number | undefined => (width && height ? width / height : undefined);

/** Shapes of pictures seen on this page: a card that comes back does not jump. */
const measuredPictures = new Map<string, 0.75 | 1>();

/** The shape of a card's media box: tall for portrait media, else square. */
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
 * What a loaded item says about the box. A clip's shape is only remembered for the next time: the box of a playing clip
 * does not jump.
 */
export function measureMedia(url: string, isClip: boolean, width: number, height: number): 0.75 | 1 | undefined {
  if (!(width > 0 && height > 0 && Number.isFinite(width / height))) return undefined;
  const ratio = Math.min(WIDEST, Math.max(NARROWEST, width / height));
  if (isClip) {
    storeMediaRatio(url, ratio);
    return undefined;
  }
  measuredPictures.set(url, boxFor(ratio));
  return boxFor(ratio);
}
