import { ArrowLeft, Download, Ellipsis, X } from 'lucide-react';
import { useState } from 'react';
import { cx, IconButton } from '#/client/kit/index.ts';
import { shortCaption } from '../card/CardCaption.tsx';
import { getMediaHandoff } from '../card/handoff.ts';
import FeedVideoPlayer from '../video/FeedVideoPlayer.tsx';
import type { ViewerPartProps } from './FeedPostViewer.tsx';
import { useCommentsCount } from './useCommentsCount.ts';
import { ViewerActions } from './ViewerActions.tsx';
import { ViewerAuthor } from './ViewerAuthor.tsx';
import { viewerHandlers } from './viewerHandlers.ts';

const SHORT_CAPTION = 90;

/** A tall clip on the whole screen. A tap sends away everything but the clip and its controls, another brings it back. */
export function PortraitVideoView({ viewer, memory, remember }: ViewerPartProps) {
  const { open, post, mediaIndex, handedness, onClose } = viewer;
  const { saveMedia, copyOptions } = viewerHandlers(viewer);
  const url = post.mediaUrls[mediaIndex] ?? '';
  // Read once: the card takes its clip back while the viewer is still fading.
  const [left] = useState(() => getMediaHandoff(url));
  const [isChromeShown, setIsChromeShown] = useState(true);
  const [commentsCount] = useCommentsCount(post);

  const chrome = (away: string) =>
    cx(
      'absolute transition-[translate,opacity,visibility] duration-300 ease-out',
      !isChromeShown && ['invisible opacity-0', away].join(' '),
    );
  const isLeft = handedness === 'left';
  const isLong = post.caption.length > SHORT_CAPTION;
  return (
    <div className="relative h-full overflow-hidden bg-black">
      <FeedVideoPlayer
        src={url}
        poster={post.posterUrl}
        filter={post.filter}
        initialMuted={left?.muted ?? false}
        initialTime={left?.currentTime ?? 0}
        pauseOnGlobalEvent={false}
        autoPlayWhenVisible={open}
        onClick={() => setIsChromeShown(!isChromeShown)}
        showScrubber
      />
      <div className={cx(chrome(''), 'pointer-events-none shade-up inset-x-0 bottom-0 h-1/2')} />
      <header
        className={cx(chrome('-translate-y-full'), 'inset-x-0 top-0 flex items-center gap-2 px-3 pt-[calc(env(safe-area-inset-top)+8px)]')}
      >
        <IconButton label="Back" icon={ArrowLeft} variant="glass" onClick={onClose} className="mr-auto" />
        <IconButton label="Save" icon={Download} variant="glass" iconSize={20} onClick={saveMedia} />
        <IconButton label="Options" icon={Ellipsis} variant="glass" onClick={copyOptions} />
        <IconButton label="Close" icon={X} variant="glass" onClick={onClose} />
      </header>
      <div
        className={cx(
          chrome('translate-y-10'),
          'inset-x-0 bottom-[calc(env(safe-area-inset-bottom)+86px)] flex items-end gap-3 px-4 pointer-events-none *:pointer-events-auto [--color-muted:var(--color-soft)]',
          // On its side a phone has no room for both beside each other.
          '[@media(height<500px)]:flex-col [@media(height<500px)]:gap-1',
          isLeft && 'flex-row-reverse [@media(height<500px)]:items-start',
        )}
      >
        <div className="w-full min-w-0 flex-1 drop-shadow-md">
          <ViewerAuthor viewer={viewer} followed="Following creator!" onMedia />
          {post.caption && (
            <p className="mt-2 max-h-[30dvh] overflow-y-auto text-sm whitespace-pre-line text-white">
              {memory.isCaptionExpanded ? post.caption : shortCaption(post.caption, SHORT_CAPTION)}
              {isLong && (
                <button
                  type="button"
                  aria-expanded={memory.isCaptionExpanded}
                  onClick={() => remember({ isCaptionExpanded: !memory.isCaptionExpanded })}
                  className="touch-target ml-1.5 font-bold text-soft"
                >
                  {memory.isCaptionExpanded ? 'less' : 'more'}
                </button>
              )}
            </p>
          )}
        </div>
        <ViewerActions viewer={viewer} commentsCount={commentsCount} inRail />
      </div>
    </div>
  );
}
