/*
 * Shows one story at a time over the whole screen and lets the user step, hold, zoom, mute, reply
 * and tip. The playback hook owns the position and the progress, and this component feeds it one
 * pause flag made from its own states and the zoom. A change of position comes back as a new group
 * and story, from which the media, the header and the reply bar are drawn. When playback runs past
 * the last story, the hook calls the same close callback as the Back and Close buttons.
 */
import { ChevronLeft, Ellipsis, Volume2, VolumeX, X } from 'lucide-react';
import { useState } from 'react';
import { Avatar, cx, FullScreen, IconButton, useZoom, VerifiedBadge } from '#/client/kit/index.ts';
import { blankCreator } from '#/services/blankCreator.ts';
import { notify } from '#/services/lib/index.ts';
import { openTip } from '#/services/state/tip.ts';
import { StoryMedia } from './StoryMedia.tsx';
import { StoryReplyBar } from './StoryReplyBar.tsx';
import { isVideoStory, type StoryGroup } from './storyGroups.ts';
import { useStoryPlayback } from './useStoryPlayback.ts';

interface StoryViewerProps {
  groups: StoryGroup[];
  /**
   * Index into `groups` of the creator to start with. It is read only when the viewer mounts,
   * because the playback hook uses it as initial state.
   */
  firstGroup: number;
  onClose(): void;
  isMuted: boolean;
  setMuted(isMuted: boolean): void;
  /**
   * The draft is held by the parent and is not tied to a story, so stepping to another one leaves
   * the typed text in place.
   */
  reply: string;
  setReply(text: string): void;
}

/** Plays the stories full screen, creator by creator. */
export default function StoryViewer(props: StoryViewerProps) {
  const { firstGroup, onClose, isMuted, setMuted, reply, setReply } = props;
  // A snapshot: stories that arrive while the viewer is open must not shift the current one.
  const [groups] = useState(props.groups);
  // While true, the header and reply bar fade out and the tap zones are removed, which leaves the
  // picture unobstructed.
  const [isHolding, setHolding] = useState(false);
  // Set by the media through `onPlayingChange`. It is kept apart from `isPaused`, which also
  // covers typing, holding and zooming, so that the end of one of those does not undo a pause made
  // in the media.
  const [isPlaying, setPlaying] = useState(true);
  const [isTipping, setTipping] = useState(false);
  const [isTyping, setTyping] = useState(false);
  const zoom = useZoom();
  // Any one of these reasons stops the story timer. Progress is kept meanwhile, so a story at 40
  // continues from 40.
  const isPaused = isTipping || isHolding || isTyping || zoom.isZoomed || !isPlaying;
  const { position, progress, playCount, next, previous } = useStoryPlayback(groups, firstGroup, isPaused, onClose);

  // Either lookup can fail, for instance with an empty list or a `firstGroup` out of range, and
  // then nothing is drawn. The return must stay below all the hooks, since React needs the same
  // hooks to run on every render.
  const group = groups[position.group];
  const story = group?.stories[position.story];
  if (!group || !story) return null;

  const { creatorId, creatorName, creatorAvatar } = group;
  // Used for the header and for the Options notice. An empty `timeAgo` counts as missing.
  const age = story.timeAgo || 'Just now';
  const isVideo = isVideoStory(story);
  // Wraps a move in a click handler. Zoom and a manual pause belong to the story being left;
  // without these resets the next one would start paused.
  const step = (go: () => void) => () => {
    zoom.reset();
    setPlaying(true);
    go();
  };
  const tip = () => {
    setTipping(true);
    // A group carries just three details of its creator, so the creator object for the tip is
    // built from these.
    openTip(blankCreator({ id: creatorId, name: creatorName, avatar: creatorAvatar }));
  };
  // Media is keyed by `playCount` rather than by story id, so restarting the same story also
  // remounts it. In the progress bars, with the second of three stories at progress 40, the scales
  // are 1, 0.4 and 0.
  return (
    <FullScreen open onClose={onClose} title={`${creatorName}'s status`} bare>
      <div className="relative h-full overflow-hidden bg-black select-none">
        <StoryMedia
          key={playCount}
          story={story}
          zoom={zoom}
          isPlaying={isPlaying}
          isPaused={isPaused}
          isMuted={isMuted}
          onMuted={() => setMuted(true)}
          onPlayingChange={setPlaying}
          onHold={setHolding}
        />
        {!isHolding && !zoom.isZoomed && (
          <>
            <TapZone label="Previous status" onClick={step(previous)} className="left-0" />
            <TapZone label="Next status" onClick={step(next)} className="right-0" />
          </>
        )}
        <header
          className={cx(
            'absolute inset-x-0 top-0 bg-linear-to-b from-black/70 to-transparent px-3 pt-[calc(env(safe-area-inset-top)+0.625rem)] pb-10 transition-opacity duration-200',
            isHolding && 'pointer-events-none opacity-0 delay-150',
          )}
        >
          <div aria-hidden className="flex gap-1">
            {group.stories.map(({ id }, index) => (
              <span key={id} className="h-[3px] flex-1 overflow-hidden rounded-full bg-white/30">
                <span
                  className="block h-full origin-left bg-white"
                  style={{ transform: `scaleX(${index < position.story ? 1 : index > position.story ? 0 : progress / 100})` }}
                />
              </span>
            ))}
          </div>
          <div className="mt-2 flex items-center">
            <IconButton id="status-back-button" label="Back" icon={ChevronLeft} onClick={onClose} className="-ml-2" />
            <Avatar src={creatorAvatar} person={creatorName} size={36} />
            <div className="mx-2.5 min-w-0 flex-1">
              <p className="flex items-center gap-1 font-bold text-white">
                <span dir="auto" className="truncate">
                  {creatorName}
                </span>
                <VerifiedBadge size={15} />
              </p>
              <p className="text-xs text-soft">{age}</p>
            </div>
            {zoom.isZoomed && (
              <button
                type="button"
                title="Reset Zoom"
                onClick={zoom.reset}
                className="glass h-9 rounded-full px-3 text-sm font-bold text-white"
              >
                {zoom.zoom.toFixed(1)}x
              </button>
            )}
            {isVideo && (
              <IconButton
                id="status-audio-toggle"
                label={isMuted ? 'Unmute' : 'Mute'}
                icon={isMuted ? VolumeX : Volume2}
                onClick={() => setMuted(!isMuted)}
              />
            )}
            <IconButton label="Options" icon={Ellipsis} onClick={() => notify(`Status posted ${age}`, 'success')} />
            <IconButton id="status-close-button" label="Close" icon={X} onClick={onClose} className="-mr-2" />
          </div>
        </header>
        <StoryReplyBar
          group={group}
          story={story}
          reply={reply}
          setReply={setReply}
          isHidden={isHolding}
          onTypingChange={setTyping}
          onTip={tip}
        />
      </div>
    </FullScreen>
  );
}

/** An invisible button at one side of the screen. It leaves the top and bottom controls uncovered. */
function TapZone({ label, onClick, className }: { label: string; onClick(): void; className: string }) {
  // A quarter of the width on each side leaves the middle half of the screen to the media's own
  // touch handling.
  return (
    <button type="button" title={label} aria-label={label} onClick={onClick} className={cx('absolute top-28 bottom-60 w-1/4', className)} />
  );
}
