/*
 * Shows the media of a feed card and layers text, track title, counter, arrows, heart and upload
 * state over it. Each item becomes a video player, an audio panel or a picture, and several items
 * are wrapped in a draggable carousel. The parent owns the current index, the box ratio and the
 * like state: swipes, arrows, measured sizes and taps are reported upwards and come back as new
 * props. A quote or comment repost without media shows the quoted content in place of all this.
 */
import { ChevronLeft, ChevronRight, Music } from 'lucide-react';
import type { CSSProperties, RefObject } from 'react';
import { cx, IconButton, LazyBoundary, loadFailure, onDemand, type PressPoint, usePress } from '#/client/kit/index.ts';
import { recordView } from '#/services/state/engagement/viewRecorder.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import type { CardLike, FeedCardProps } from '../types.ts';
import { FeedPicture } from './FeedPicture.tsx';
import { showsAudio, showsVideo } from './mediaRules.ts';
import { QuotedContent } from './QuotedContent.tsx';
import { usePaneDrag } from './usePaneDrag.ts';

/**
 * The two players and the upload overlay load on first use, so a feed of plain pictures does not
 * fetch their code.
 */
const AudioPanel = onDemand(() => import('./AudioPanel.tsx'));
const FeedVideoPlayer = onDemand(() => import('../video/FeedVideoPlayer.tsx'));
const UploadOverlay = onDemand(() => import('./UploadOverlay.tsx'));

/**
 * The media layers are positioned absolutely, so the failure message has to cover the box in the
 * same way.
 */
const coverWithFailure = (retry: () => void) => (
  <div className="absolute inset-0 grid place-content-center bg-card">{loadFailure(retry)}</div>
);

interface FeedMediaBoxProps {
  card: FeedCardProps;
  /**
   * Created by the parent, attached to the outer element here and read again when a double tap
   * needs the box.
   */
  box: RefObject<HTMLDivElement | null>;
  /** Videos and loading indicators mount only once the card is near the viewport. */
  isRendered: boolean;
  /** The tip guide covers the bottom edge, so the video controls move up. */
  showTipGuide: boolean;
  /** Width divided by height. */
  ratio: number;
  mediaIndex: number;
  /** The index may be out of range; the parent wraps it around. */
  onMediaIndex(index: number): void;
  /**
   * Reports the natural size of the picture or video once it is known.
   */
  onMeasured(width: number, height: number): void;
  authorName: string;
  like: CardLike;
  /** Called on pointer down, so that the viewer can be preloaded. */
  onTouch(): void;
  onOpen(): void;
}

/** The current picture, video or audio item, alone or as a carousel pane. */
function MediaItem({ card, box, isRendered, mediaIndex, onMeasured, authorName, like, onOpen }: FeedMediaBoxProps) {
  const { post, trackViews } = card;
  // A post without media has no entry at this index; the fallback gives the checks below a string
  // in every case.
  const url = post.mediaUrls[mediaIndex] ?? '';
  // Does nothing while the box is not mounted. Pictures pass the point as an object, and the video
  // player's separate x and y are packed into one.
  const likeAt = (point: PressPoint) => box.current && like.likeFromDoubleTap(box.current, point);
  // For pictures only: the video player handles its own taps.
  const press = usePress({ onTap: onOpen, onDoubleTap: likeAt, moveLimit: 4 });
  // Video is tested before audio, so an item that matches both gets the video player. The press
  // hook stays above these returns because hooks must run in the same order on every render.
  if (showsVideo(post, url)) {
    // The box takes its height from the ratio, so leaving it empty does not move the feed.
    if (!isRendered) return null;
    // Resolved here for the plain image that stands in while the player's code loads. The player
    // gets the unresolved address.
    const poster = post.posterUrl && resolveMediaUrl(post.posterUrl);
    return (
      <LazyBoundary
        fallback={poster && <img src={poster} alt="" className="absolute inset-0 size-full object-cover" />}
        errorFallback={coverWithFailure}
      >
        <FeedVideoPlayer
          src={url}
          rendition={post.renditions?.[mediaIndex]}
          poster={post.posterUrl}
          filter={post.filter}
          onAspectRatio={onMeasured}
          onDoubleTap={(x, y) => likeAt({ x, y })}
          onPlaybackStart={() => trackViews && recordView(post.id, post.creator.id, post.category)}
          onClick={onOpen}
        />
      </LazyBoundary>
    );
  }
  // Does not wait for the card to come near: the audio element is told not to preload.
  if (showsAudio(post, url)) {
    return (
      <LazyBoundary errorFallback={coverWithFailure}>
        <AudioPanel url={url} track={post.audioTrack} />
      </LazyBoundary>
    );
  }
  // Everything that is neither video nor audio is treated as a picture. Its URL is the key, so the
  // loaded and failed states of one picture do not carry over to the next.
  return (
    <button
      type="button"
      aria-label={`Open picture by ${authorName}`}
      {...press}
      className="absolute inset-0 size-full after:absolute after:inset-0 after:rounded-media after:-outline-offset-2 after:outline-amber focus-visible:after:outline-2"
    >
      <FeedPicture
        key={url}
        url={url}
        alt={`Content from ${authorName}`}
        filter={post.filter}
        isRendered={isRendered}
        onMeasured={onMeasured}
      />
    </button>
  );
}

function Carousel(props: FeedMediaBoxProps) {
  const { mediaIndex, onMediaIndex } = props;
  // A step is added to the current index without a bounds check: a step of -1 from index 0 asks
  // the parent for -1.
  const drag = usePaneDrag({ elasticity: 0.4, onStep: (step) => onMediaIndex(mediaIndex + step) });
  // Keyed by the index, so each step mounts a new pane. That replays the short fade and drops
  // whatever the old pane still held, such as a playing video.
  return (
    <div key={mediaIndex} {...drag} className="absolute inset-0 transition-opacity duration-200 starting:opacity-85">
      <MediaItem {...props} />
    </div>
  );
}

/** The post's media and its overlays. A tap opens the viewer, a double tap likes. */
export function FeedMediaBox(props: FeedMediaBoxProps) {
  const { card, box, ratio, mediaIndex, onMediaIndex, like } = props;
  const { post } = card;
  const items = post.mediaUrls.length;
  // Only decides how high the counter sits.
  const isClip = showsVideo(post, post.mediaUrls[mediaIndex]);

  // A quote or reposted comment without media shows the quoted content instead.
  const showsQuote = (post.isQuote || post.isCommentRepost) && items === 0 && (post.quotedComment || post.originalPost);
  // The touch handler runs in the capture phase, so it comes before the handlers of the media
  // inside, even if one of them stops the event. The heart near the end is keyed by the like
  // count, so a new count while liked replays it.
  return (
    <div
      ref={box}
      onPointerDownCapture={props.onTouch}
      className="group relative max-h-[60svh] sm:max-h-[min(60svh,max(100svh-24.375rem,22.5rem))] min-w-0 flex-1 overflow-hidden rounded-media bg-card"
      style={{ aspectRatio: ratio, '--controls-bottom': props.showTipGuide ? '92px' : undefined } as CSSProperties}
    >
      {showsQuote ? (
        <QuotedContent card={card} fills />
      ) : (
        <div id={`feed-img-click-container-${post.id}`} className="absolute inset-0">
          {items > 1 ? <Carousel {...props} /> : <MediaItem {...props} />}
          {post.textOverlay && (
            <p className="pointer-events-none absolute inset-x-6 top-2/5 text-center">
              <span className="glass inline-block rounded-card px-3 py-1.5 text-sm font-extrabold text-white uppercase">
                {post.textOverlay}
              </span>
            </p>
          )}
          {post.audioTrack && (
            <p className="glass pointer-events-none absolute top-3 right-3 flex items-center gap-1.5 rounded-full px-3 py-1.5 text-xs font-bold text-white">
              <Music aria-hidden size={12} className="shrink-0" />
              <span dir="auto" className="max-w-24 truncate">
                {post.audioTrack.title}
              </span>
            </p>
          )}
        </div>
      )}
      {items > 1 && (
        <>
          <p
            className={cx(
              'glass pointer-events-none absolute left-3 rounded-full px-2.5 py-1 text-xs font-bold text-white tabular-nums',
              // Leaves room for the video's time label.
              isClip ? 'bottom-12' : 'bottom-3',
            )}
          >
            {mediaIndex + 1}/{items}
          </p>
          <StepButton label="Previous" icon={ChevronLeft} onClick={() => onMediaIndex(mediaIndex - 1)} className="left-2" />
          <StepButton label="Next" icon={ChevronRight} onClick={() => onMediaIndex(mediaIndex + 1)} className="right-2" />
        </>
      )}
      {like.liked && (
        <span
          key={like.count}
          aria-hidden
          className="pointer-events-none absolute inset-0 grid animate-[like-pop_850ms_ease-out_both] place-items-center text-5xl"
        >
          ❤️
        </span>
      )}
      {post.uploadStatus && (
        <LazyBoundary errorFallback={coverWithFailure}>
          <UploadOverlay post={post} />
        </LazyBoundary>
      )}
    </div>
  );
}

/** Carousel arrow for mouse and keyboard; touch users swipe. */
function StepButton({ className, ...button }: Parameters<typeof IconButton>[0]) {
  // Until the box is hovered the button ignores the pointer, so a tap on that spot reaches the
  // media beneath. Keyboard focus makes it visible without hovering.
  return (
    <IconButton
      {...button}
      variant="glass"
      className={cx(
        // On touch screens the button is invisible, but its blur would still be computed on every frame.
        'pointer-coarse:backdrop-filter-none pointer-events-none absolute top-1/2 -translate-y-1/2 opacity-0 group-hover:pointer-events-auto group-hover:opacity-100 focus-visible:opacity-100',
        className,
      )}
    />
  );
}
