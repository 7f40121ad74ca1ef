/*
 * Draws posts as a three-column grid of tiles, where a tap opens a post and holding a video tile
 * plays it in an overlay. PostGrid keeps the previewed post in its state: a Tile sets it on a long
 * press, and Preview clears it when the pointer is released. Callers choose the icon, the figure
 * shown, what a tap does and what an empty grid looks like.
 */
import { Heart, Play } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';
import { type Icon, useManagedVideo, usePress } from '#/client/kit/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { openPostById } from '#/services/state/openPostById.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { isRequote, pictureOf, videoOf } from './postLists.ts';

type Figure = 'views' | 'likes';

interface PostGridProps {
  posts: FeedPost[];
  /** The count in each tile's corner. Defaults to likes. */
  figure?: Figure;
  /**
   * Called for each post on every render of the grid. It returns a component to render, not an
   * element.
   */
  iconOf(post: FeedPost): Icon;
  /** Replaces opening the post on Home or Reels. */
  onOpen?(post: FeedPost): void;
  /**
   * Returned as it is in place of the grid, without the grid's wrapper.
   */
  empty: ReactNode;
}

const openInFeed = ({ id }: FeedPost) => openPostById(id);

export function PostGrid({ posts, figure = 'likes', iconOf, onOpen = openInFeed, empty }: PostGridProps) {
  // Held by the grid and not by the tiles, so at most one preview is open at a time. The hook has
  // to stay above the early return for an empty list, because hooks must run in the same order on
  // every render.
  const [previewed, setPreviewed] = useState<FeedPost>();
  if (posts.length === 0) return empty;
  return (
    <div className="grid grid-cols-3 gap-0.5 pt-0.5">
      {posts.map((post) => (
        <Tile key={post.id} post={post} figure={figure} icon={iconOf(post)} onOpen={onOpen} onPreview={setPreviewed} />
      ))}
      {previewed && <Preview post={previewed} figure={figure} onClose={() => setPreviewed(undefined)} />}
    </div>
  );
}

/**
 * The unit is in the markup either way. Without withUnit only screen readers get it, so a tile
 * shows "1,234" but is read as "1,234 likes".
 */
function Count({ post, figure, withUnit }: { post: FeedPost; figure: Figure; withUnit?: boolean }) {
  const Mark = figure === 'views' ? Play : Heart;
  return (
    <span className="flex items-center gap-1 text-xs font-bold text-white tabular-nums">
      <Mark aria-hidden size={12} className="fill-white" />
      {(figure === 'views' ? post.viewsCount : post.likes).toLocaleString('en-US')}
      <span className={withUnit ? undefined : 'sr-only'}> {figure}</span>
    </span>
  );
}

/**
 * Takes the first text that is not empty: the caption, then the quoted comment, then the poll
 * question. Only when all three are missing does the kind of post name it, and a requote with a
 * video is then still called "Requote".
 */
function titleOf(post: FeedPost): string {
  const fallback = isRequote(post) ? 'Requote' : videoOf(post) ? 'Video post' : 'Post';
  return post.caption || post.quotedComment?.commentText || post.poll?.question || fallback;
}

interface TileProps {
  post: FeedPost;
  figure: Figure;
  icon: Icon;
  onOpen(post: FeedPost): void;
  onPreview(post: FeedPost): void;
}

/**
 * Shows the picture if there is one that loads, otherwise a still frame of the video, otherwise
 * the title as text. With a picture or video the title is kept for screen readers, since the image
 * has an empty alt and the video is hidden from them.
 */
function Tile({ post, figure, icon: KindIcon, onOpen, onPreview }: TileProps) {
  const video = resolveMediaUrl(videoOf(post));
  const picture = resolveMediaUrl(pictureOf(post));
  // Remembers which URL failed instead of a plain flag, so a post that gets a new picture URL has
  // it tried again.
  const [failedUrl, setFailedUrl] = useState('');
  // The long press is set only for posts with a video, as the preview has nothing to play for
  // others.
  const press = usePress({
    onTap: () => onOpen(post),
    onLongPress: video ? () => onPreview(post) : undefined,
    longPressMs: 200,
    moveLimit: 12,
    afterScrollMs: 0,
  });
  const showsPicture = picture !== '' && picture !== failedUrl;
  // Without pointer events on the media, presses land on the button itself.
  const fill = 'pointer-events-none absolute inset-0 size-full object-cover';
  return (
    <button
      type="button"
      {...press}
      className="relative aspect-3/4 overflow-hidden bg-card text-left -outline-offset-2 transition-opacity hover:opacity-90"
    >
      {showsPicture && <img src={picture} alt="" loading="lazy" decoding="async" onError={() => setFailedUrl(picture)} className={fill} />}
      {/* The fragment shows a frame without playing the video. */}
      {!showsPicture && video && (
        <video src={`${video.split('#')[0]}#t=0.15`} muted playsInline preload="metadata" aria-hidden className={fill} />
      )}
      {showsPicture || video ? (
        <span className="sr-only">{titleOf(post)}</span>
      ) : (
        <span className="absolute inset-0 grid content-center gap-1 bg-linear-to-br from-amber/14 to-transparent px-3">
          {isRequote(post) && <span className="text-2xs font-extrabold tracking-wide text-amber uppercase">Requote</span>}
          <span dir="auto" className="line-clamp-5 text-sm font-semibold wrap-anywhere text-white">
            {titleOf(post)}
          </span>
        </span>
      )}
      <KindIcon aria-hidden size={16} className="absolute top-2 right-2 text-white drop-shadow-[0_1px_2px_rgb(0_0_0/0.7)]" />
      <span className="shade-up absolute inset-x-0 bottom-0 px-2 pt-6 pb-1.5">
        <Count post={post} figure={figure} />
      </span>
    </button>
  );
}

/**
 * The press began on the tile, beneath the overlay, so the release is listened for on the window.
 * The blur event ends the preview when the window loses focus while the tile is held.
 */
const RELEASES = ['pointerup', 'pointercancel', 'blur'];

/** Plays a tile's video for as long as the tile is held. */
function Preview({ post, figure, onClose }: { post: FeedPost; figure: Figure; onClose(): void }) {
  const video = useManagedVideo({ src: resolveMediaUrl(videoOf(post)), playing: true, muted: true });
  // Lets the effect below run once and still call the latest onClose, which PostGrid creates anew
  // on each render.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    // One function for all three events, kept in a variable because removeEventListener needs the
    // same reference that was added.
    const listener = () => close();
    for (const name of RELEASES) window.addEventListener(name, listener);
    return () => {
      for (const name of RELEASES) window.removeEventListener(name, listener);
    };
  }, []);
  // Rendered into the body so that no ancestor of the grid can clip the overlay or become the
  // containing block of its fixed position.
  return createPortal(
    <div
      aria-hidden
      className="fixed inset-0 z-50 grid touch-none place-items-center bg-black/70 backdrop-blur-md transition-opacity duration-150 select-none starting:opacity-0"
    >
      <div className="relative aspect-9/14 w-[min(80vw,21.25rem,52dvh)] overflow-hidden rounded-sheet bg-card ring-1 ring-hairline transition duration-200 ease-out starting:scale-90">
        <video ref={video} poster={resolveMediaUrl(pictureOf(post)) || undefined} loop className="size-full object-cover" />
        <span className="glass absolute top-3 left-3 rounded-full px-3 py-1.5">
          <Count post={post} figure={figure} withUnit />
        </span>
        <div className="absolute inset-x-0 bottom-0 bg-linear-to-t from-black/90 via-black/70 p-4 pt-16 text-white">
          <p dir="auto" className="truncate font-extrabold">
            {post.creator.name}
          </p>
          <p dir="auto" className="line-clamp-3 text-sm">
            {post.caption}
          </p>
        </div>
      </div>
    </div>,
    document.body,
  );
}
