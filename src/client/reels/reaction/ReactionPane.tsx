/*
 * Draws the reactor's own picture over the reel: a camera preview when a capture is passed in,
 * otherwise a voice panel with bars. The parent owns the layout, sticker, countdown and recording
 * state, and the pane turns these props into markup. The one state kept here is the drag offset,
 * which is applied in the bubble layout and stays in place while another layout is shown.
 */
import { Circle, GripHorizontal, Mic } from 'lucide-react';
import { type PointerEvent, useRef, useState } from 'react';
import { type Capture, CapturePreview, cx } from '#/client/kit/index.ts';
import { formatDuration } from '#/services/lib/index.ts';
import { ReactionSticker } from './ReactionSticker.tsx';
import type { ReactionLayout } from './reactionRecord.ts';

/**
 * The bubble needs touch-none, because a browser that starts scrolling or panning on a touch
 * cancels the pointer and would end the drag.
 */
const LAYOUTS: Record<ReactionLayout, string> = {
  bubble: 'top-36 right-4 h-60 w-44 cursor-grab touch-none rounded-media shadow-2xl ring-2 ring-amber active:cursor-grabbing',
  split: 'inset-x-0 top-1/2 bottom-0 border-t-2 border-amber',
  full: 'inset-0',
};

interface ReactionPaneProps {
  layout: ReactionLayout;
  /** Undefined shows the voice panel. */
  camera?: Capture;
  sticker?: string;
  /**
   * Undefined outside a countdown. The hook counts 3, 2, 1 and then clears it, so 0 does not occur
   * and a truthiness test is enough to hide the overlay.
   */
  countdown?: number;
  isRecording: boolean;
  seconds: number;
}

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value));

/** Lets an absolutely positioned element be dragged anywhere inside its parent. */
function useDrag() {
  const [offset, setOffset] = useState({ x: 0, y: 0 });
  // The pointer position minus the offset at the moment of the press. Pressing at x 300 with
  // offset 20 stores 280, so moving to 310 gives offset 30 and the pane does not jump.
  const grip = useRef({ x: 0, y: 0 });
  return {
    style: { translate: `${offset.x}px ${offset.y}px` },
    onPointerDown({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
      currentTarget.setPointerCapture(pointerId);
      grip.current = { x: clientX - offset.x, y: clientY - offset.y };
    },
    onPointerMove({ currentTarget: pane, pointerId, clientX, clientY }: PointerEvent<HTMLElement>) {
      const parent = pane.offsetParent;
      if (!parent || !pane.hasPointerCapture(pointerId)) return;
      // offsetLeft and offsetTop ignore the translate, so the limits stay fixed during a drag. In
      // a parent 400 wide, a pane 176 wide at offsetLeft 208 can move from -208 to 16, which are
      // the two edges.
      setOffset({
        x: clamp(clientX - grip.current.x, -pane.offsetLeft, parent.clientWidth - pane.offsetWidth - pane.offsetLeft),
        y: clamp(clientY - grip.current.y, -pane.offsetTop, parent.clientHeight - pane.offsetHeight - pane.offsetTop),
      });
    },
  };
}

/** The live picture of the person reacting, with their sticker, the recording time and the countdown. */
export function ReactionPane({ layout, camera, sticker, countdown, isRecording, seconds }: ReactionPaneProps) {
  const drag = useDrag();
  return (
    <div {...(layout === 'bubble' && drag)} className={cx('pointer-events-auto absolute overflow-hidden bg-panel', LAYOUTS[layout])}>
      {camera ? (
        <CapturePreview capture={camera} className="size-full" />
      ) : (
        <VoiceReactionPanel isRecording={isRecording} className={layout === 'split' ? 'pb-40' : undefined} />
      )}
      {layout === 'bubble' && <GripHorizontal aria-hidden size={18} className="absolute inset-x-0 bottom-1 mx-auto text-white/80" />}
      <div className={cx('absolute inset-x-2 flex items-start gap-1', layout === 'full' ? 'top-36 px-2' : 'top-2')}>
        {sticker && <ReactionSticker label={sticker} large={layout !== 'bubble'} />}
        <RecordingBadge isRecording={isRecording} recordedSeconds={seconds} />
      </div>
      {countdown && (
        <div role="timer" className={cx('absolute inset-0 grid place-items-center bg-black/60', layout === 'split' && 'pb-40')}>
          <span key={countdown} className="text-5xl font-extrabold text-amber transition duration-300 starting:scale-50 starting:opacity-0">
            {countdown}
          </span>
        </div>
      )}
    </div>
  );
}

/**
 * The limit in both texts is fixed wording. It has to change together with MAX_SECONDS in
 * useReactionTake, which is what ends a take.
 */
function RecordingBadge({ isRecording, recordedSeconds }: { isRecording: boolean; recordedSeconds: number }) {
  return (
    <span
      className={cx(
        'ml-auto flex shrink-0 items-center gap-1 rounded-full px-2 py-1 text-2xs font-bold text-white tabular-nums',
        isRecording ? 'bg-red' : 'glass',
      )}
    >
      {isRecording && <Circle aria-hidden size={7} className="fill-white" />}
      {isRecording ? `${formatDuration(recordedSeconds)} / 3:00` : '3m max'}
    </span>
  );
}

/**
 * Percentages of the full bar height. Some heights repeat, so the index serves as the React key.
 */
const BAR_HEIGHTS = [40, 80, 100, 60, 90, 30, 70, 50, 90, 40].map((height, id) => ({ id, height }));

function VoiceReactionPanel({ isRecording, className }: { isRecording: boolean; className?: string }) {
  return (
    <div className={cx('flex size-full flex-col items-center justify-center gap-3', className)}>
      <span className={cx('grid size-14 place-items-center rounded-full', isRecording ? 'accent' : 'bg-raised text-muted')}>
        <Mic aria-hidden size={24} />
      </span>
      <p className="text-2xs font-extrabold tracking-widest text-soft uppercase">Voice Reaction</p>
      <div aria-hidden className={cx('flex h-7 gap-1 transition-opacity duration-300', !isRecording && 'opacity-40')}>
        {BAR_HEIGHTS.map(({ id, height }) => (
          <span
            key={id}
            style={{ scale: `1 ${isRecording ? height : 30}%` }}
            className="w-1 rounded-full bg-amber transition duration-300"
          />
        ))}
      </div>
    </div>
  );
}
