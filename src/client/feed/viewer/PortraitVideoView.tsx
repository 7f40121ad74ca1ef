/*
 * Shows a portrait video over the full view, with a header, the author, the caption and a rail of
 * actions laid on top. Sound and start position come from the card's handoff and are passed to the
 * player as initial values. A click reported by the player flips a local flag, and the overlays
 * derive their visibility from it through one class helper. Whether the caption is expanded is
 * kept in the caller's `state` instead, so it outlasts this component.
 */
import { ArrowLeft, Download, X } from 'lucide-react';
import { useState } from 'react';
import { cx, IconButton } from '#/client/kit/index.ts';
import { useHandedness } from '#/services/state/currentUserCard.ts';
import { originalId } from '#/services/state/posts.ts';
import { shortCaption } from '../card/CardCaption.tsx';
import { CardMenuButton } from '../card/CardMenuButton.tsx';
import { getMediaHandoff } from '../card/handoff.ts';
import FeedVideoPlayer from '../video/FeedVideoPlayer.tsx';
import type { ViewProps } from './types.ts';
import { useFreshCommentsCount } from './useFreshCommentsCount.ts';
import { ViewerActions } from './ViewerActions.tsx';
import { ViewerAuthor } from './ViewerAuthor.tsx';
import { viewerHandlers } from './viewerHandlers.ts';

/**
 * Used both for shortening and for deciding whether the button is needed, so the two agree. A
 * caption of 90 characters gets no button, one of 91 does.
 */
const CAPTION_PREVIEW_LENGTH = 90;

/** A full-screen portrait video. A tap hides or shows everything except the video and its controls. */
export function PortraitVideoView({ viewer, state, update }: ViewProps) {
  const { post, mediaIndex, onClose, menu } = viewer;
  const { saveMedia } = viewerHandlers(viewer);
  // The fallback keeps `url` a string when the index has no entry, as both the handoff lookup and
  // the player are given it.
  const url = post.mediaUrls[mediaIndex] ?? '';
  // Read once, because the card deletes the handoff while the viewer is still fading out.
  const [handoff] = useState(() => getMediaHandoff(url));
  // Local state, so each mount starts with the overlays shown.
  const [isChromeShown, setIsChromeShown] = useState(true);
  useFreshCommentsCount(originalId(post));

  // Gives the shared transition classes and, while hidden, the direction in which an overlay
  // leaves: the header slides up by its own height, the bottom block moves down a little, and the
  // gradient passes an empty string and just fades. `invisible` also keeps hidden buttons from
  // taking clicks or focus.
  const chrome = (hiddenClassName: string) =>
    cx(
      'absolute transition-[translate,opacity,visibility] duration-300 ease-out',
      !isChromeShown && ['invisible opacity-0', hiddenClassName].join(' '),
    );
  // For left-handed users the row is reversed, which puts the actions to the left of the caption.
  // On screens under 500px high the row becomes a column, so there the alignment to the start does
  // this job.
  const isLeft = useHandedness() === 'left';
  const isLong = post.caption.length > CAPTION_PREVIEW_LENGTH;
  return (
    <div className="relative h-full overflow-hidden bg-black">
      <FeedVideoPlayer
        src={url}
        rendition={post.renditions?.[mediaIndex]}
        poster={post.posterUrl}
        filter={post.filter}
        initialMuted={handoff?.muted ?? false}
        initialTime={handoff?.currentTime ?? 0}
        onClick={() => setIsChromeShown(!isChromeShown)}
        showScrubber
      />
      <div
        className={cx(
          chrome(''),
          'pointer-events-none inset-x-0 bottom-0 h-3/5 bg-linear-to-t from-black/85 via-black/65 via-45% to-transparent',
        )}
      />
      <header
        className={cx(
          chrome('-translate-y-full'),
          'inset-x-0 top-0 flex items-center gap-2 px-3 pt-[calc(env(safe-area-inset-top)+0.5rem)]',
        )}
      >
        <IconButton label="Back" icon={ArrowLeft} variant="glass" onClick={onClose} className="mr-auto" />
        <IconButton label="Save" icon={Download} variant="glass" iconSize={20} onClick={saveMedia} />
        <CardMenuButton menu={menu} label="Options" variant="glass" />
        <IconButton label="Close" icon={X} variant="glass" onClick={onClose} />
      </header>
      <div
        className={cx(
          chrome('translate-y-10'),
          'inset-x-0 bottom-[calc(env(safe-area-inset-bottom)+5.375rem)] flex items-end gap-3 px-4 pointer-events-none *:pointer-events-auto [--color-muted:var(--color-soft)]',
          // In landscape a phone has no room for the caption and the actions side by side.
          '[@media(height<500px)]:flex-col [@media(height<500px)]:gap-1',
          isLeft && 'flex-row-reverse [@media(height<500px)]:items-start',
        )}
      >
        <div className="w-full min-w-0 flex-1 drop-shadow-md">
          <ViewerAuthor viewer={viewer} followedText="Following creator!" onMedia className="gap-1.5!" />
          {post.caption && (
            <p dir="auto" className="mt-2 max-h-[30dvh] overflow-y-auto text-sm whitespace-pre-line text-white">
              {state.isCaptionExpanded ? post.caption : shortCaption(post.caption, CAPTION_PREVIEW_LENGTH)}
              {isLong && (
                <button
                  type="button"
                  aria-expanded={state.isCaptionExpanded}
                  onClick={() => update({ isCaptionExpanded: !state.isCaptionExpanded })}
                  className="touch-target ml-1.5 font-bold text-soft"
                >
                  {state.isCaptionExpanded ? 'less' : 'more'}
                </button>
              )}
            </p>
          )}
        </div>
        <ViewerActions viewer={viewer} inRail />
      </div>
    </div>
  );
}
