/*
 * Lets a creator record a camera or voice reaction over a reel and publish it. The device capture
 * feeds the take hook, which runs the countdown and recording, and the pane shows the result.
 * Layout, mode and sticker live here and join the finished take in one record when it is posted. A
 * refused device request moves the mode to voice, and pressing record after a failure moves it
 * back to camera to ask again. The reel's pause state belongs to the parent, which this component
 * asks to toggle it.
 */
import { Camera, Maximize, Mic, Pause, PictureInPicture2, Play, RotateCcw, Rows2, X } from 'lucide-react';
import { useState } from 'react';
import { Button, centreInRow, cx, DemoNote, type Icon, IconButton, Segments, useCapture, useLayer } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { ReactionPane } from './ReactionPane.tsx';
import {
  buildReactionRecord,
  REACTION_STICKERS,
  type ReactionLayout,
  type ReactionMode,
  type ReactionReelRecord,
  reactingTo,
} from './reactionRecord.ts';
import { useReactionTake } from './useReactionTake.ts';

/**
 * Ideal values are preferences that a camera may miss, whereas max is a hard limit on the frame
 * rate.
 */
const CAMERA = { height: { ideal: 480 }, frameRate: { ideal: 30, max: 30 } };

/**
 * The const assertion keeps the values as the literals camera and voice instead of widening them
 * to string. SegmentLabel can be used above its definition because function declarations are
 * hoisted.
 */
const MODES = [
  { value: 'camera', label: <SegmentLabel icon={Camera}>Camera</SegmentLabel> },
  { value: 'voice', label: <SegmentLabel icon={Mic}>Voice</SegmentLabel> },
] as const;

const LAYOUTS = [
  {
    value: 'bubble',
    title: 'Floating Face Bubble',
    label: (
      <SegmentLabel icon={PictureInPicture2} compact>
        Bubble
      </SegmentLabel>
    ),
  },
  {
    value: 'split',
    title: '50/50 Split Screen',
    label: (
      <SegmentLabel icon={Rows2} compact>
        Split
      </SegmentLabel>
    ),
  },
  {
    value: 'full',
    title: 'Full Screen Camera',
    label: (
      <SegmentLabel icon={Maximize} compact>
        Full
      </SegmentLabel>
    ),
  },
] as const;

/** `compact` shows only the icon on narrow screens. */
function SegmentLabel({ icon: IconComponent, compact, children }: { icon: Icon; compact?: boolean; children: string }) {
  return (
    <span className="flex items-center justify-center gap-1.5 px-1 text-xs">
      <IconComponent aria-hidden size={16} />
      <span className={cx(compact && 'max-sm:hidden')}>{children}</span>
    </span>
  );
}

interface ReactionRecorderProps {
  reel: ReelItem;
  /** Seconds. Only the value on mount is used. */
  reelCurrentTime: number;
  /**
   * Passed on to the take, which logs changes during a recording in its timeline.
   */
  isReelPaused: boolean;
  onTogglePauseReel(): void;
  /**
   * The record carries a fresh object URL that is not revoked here, so the receiver takes over
   * that duty. onClose follows directly after this call.
   */
  onPublishReaction(record: ReactionReelRecord): void;
  onClose(): void;
}

/** Records a reaction over the playing reel. Only its own controls take touches, so the reel stays reachable. */
export default function ReactionRecorder(props: ReactionRecorderProps) {
  const { reel, reelCurrentTime, isReelPaused, onTogglePauseReel, onPublishReaction, onClose } = props;
  // Held in state so that the title and the posted record name the same moment while the reel
  // plays on. A position of 12.7 is kept as 12.
  const [reactedAtTime] = useState(Math.floor(reelCurrentTime));
  const [layout, setLayout] = useState<ReactionLayout>('bubble');
  const [mode, setMode] = useState<ReactionMode>('camera');
  const [sticker, setSticker] = useState<string>();
  const [isPosting, setPosting] = useState(false);
  // Without a camera, asking for both fails, although there may be a microphone.
  const capture = useCapture({ audio: true, video: mode === 'camera' && CAMERA, onFailure: () => setMode('voice') });
  const take = useReactionTake(capture, layout, isReelPaused);
  const isCountingDown = take.countdown !== undefined;
  useLayer({ open: true, onClose });

  // Works both for a take that is still running, which finish stops first, and for one that is
  // ready. If nothing was recorded, the recorder stays open with its controls enabled again, so
  // the creator can retry without choosing the layout and sticker anew.
  const post = async () => {
    setPosting(true);
    // The object URL is created after this wait because the file of a running take is complete
    // only once recording has stopped.
    const finished = await take.finish();
    setPosting(false);
    if (!finished) return;
    onPublishReaction(
      buildReactionRecord(reel, actingCreator(), {
        reactionVideoUrl: URL.createObjectURL(finished.file),
        layoutMode: layout,
        reactionMode: mode,
        selectedSticker: sticker,
        reactedAtTime,
        timelineEvents: finished.timeline,
      }),
    );
    onClose();
  };
  const changeMode = (next: ReactionMode) => {
    // Choosing the current mode again must not throw away a take that is ready to post.
    if (next === mode) return;
    // A take from the camera would otherwise be posted as a voice reaction, or the reverse.
    take.discard();
    // Changes the video constraint of the capture. The mode control is disabled during a countdown
    // or a recording, so the device is not switched by hand in the middle of a take.
    setMode(next);
  };
  // Starts the countdown or stops the recording while the capture works. After a failure the mode
  // is already voice, so returning to camera changes the constraints and triggers a new request.
  // If the camera is refused again, onFailure leads back to voice.
  const toggleRecording = () => {
    if (!capture.failure) return take.toggle();
    notify('Could not record. Allow the camera and microphone, then try again.', 'error');
    // Makes the browser ask for both again.
    setMode('camera');
  };

  // The section ignores pointers and the pane and both control bars switch them on again, so
  // touches elsewhere fall through to the reel. The layout can still be changed during a take,
  // unlike the mode. Posting is possible while recording as well as afterwards, but not during the
  // countdown.
  return (
    <section aria-label="Reaction recorder" className="pointer-events-none absolute inset-0 z-30 overflow-hidden text-white">
      <ReactionPane
        layout={layout}
        camera={mode === 'camera' ? capture : undefined}
        sticker={sticker}
        countdown={take.countdown}
        isRecording={take.isRecording}
        seconds={take.seconds}
      />

      <div className="pointer-events-auto absolute inset-x-0 top-0 flex flex-col gap-2 bg-linear-to-b from-black/90 via-black/60 to-transparent px-3 pt-[calc(env(safe-area-inset-top)+0.75rem)] pb-4">
        <div className="flex items-center gap-2">
          <p className="min-w-0 flex-1 truncate pl-1 text-sm font-bold">{reactingTo(reel, reactedAtTime)}</p>
          <IconButton
            label={isReelPaused ? 'Resume Original Video' : 'Pause Original Video'}
            icon={isReelPaused ? Play : Pause}
            iconSize={18}
            variant="glass"
            onClick={onTogglePauseReel}
          />
          <IconButton label="Close Reaction Recorder" icon={X} iconSize={20} variant="glass" onClick={onClose} />
        </div>
        <div className="flex flex-wrap justify-between gap-2">
          <Segments
            onMedia
            label="Reaction mode"
            options={MODES}
            value={mode}
            onChange={changeMode}
            disabled={isCountingDown || take.isRecording}
          />
          <Segments onMedia label="Reaction layout" options={LAYOUTS} value={layout} onChange={setLayout} />
        </div>
      </div>

      <div className="pointer-events-auto absolute inset-x-0 bottom-0 flex flex-col gap-3 bg-linear-to-t from-black via-black/80 via-70% to-transparent pt-8 pb-4">
        <div className="scroll-row items-center gap-1.5 px-4 py-1.5">
          <span className="pr-1 text-xs font-bold text-soft">Sticker:</span>
          {REACTION_STICKERS.map((label) => (
            <button
              key={label}
              ref={label === sticker ? centreInRow : undefined}
              type="button"
              aria-pressed={label === sticker}
              onClick={() => setSticker(label === sticker ? undefined : label)}
              className={cx(
                'touch-target h-8 shrink-0 rounded-full px-3 text-xs font-extrabold',
                label === sticker ? 'accent' : 'bg-white/15',
              )}
            >
              {label}
            </button>
          ))}
        </div>
        <div className="grid grid-cols-[1fr_auto_1fr] items-center gap-4 px-4">
          <div className="justify-self-end">
            {take.isReady && <IconButton label="Retake Reaction" icon={RotateCcw} iconSize={20} variant="soft" onClick={take.discard} />}
          </div>
          <RecordButton isRecording={take.isRecording} disabled={isCountingDown || isPosting} onClick={toggleRecording} />
          <Button
            variant="accent"
            disabled={isCountingDown || !(take.isRecording || take.isReady)}
            loading={isPosting}
            onClick={post}
            className="justify-self-start"
          >
            Post React
          </Button>
        </div>
        <DemoNote className="justify-center px-4">Reactions stay on this device until you reload.</DemoNote>
      </div>
    </section>
  );
}

/**
 * The 3s in the label is the countdown before recording starts, not the length of the take, so it
 * must match COUNTDOWN_SECONDS in useReactionTake. The recorder test finds the button by a title
 * that begins with Start.
 */
function RecordButton({ isRecording, ...rest }: { isRecording: boolean; disabled: boolean; onClick(): void }) {
  const label = isRecording ? 'Stop Recording' : 'Start 3s Reaction Recording';
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      {...rest}
      className={cx(
        'grid size-18 place-items-center rounded-full ring-4 ring-white ring-inset disabled:opacity-45',
        isRecording && 'bg-red/25',
      )}
    >
      <span
        className={cx('size-14 transition-transform duration-200', isRecording ? 'scale-45 rounded-card bg-red' : 'accent rounded-full')}
      />
    </button>
  );
}
