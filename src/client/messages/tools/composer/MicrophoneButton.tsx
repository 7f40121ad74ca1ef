import { ChevronUp, Lock, Mic } from 'lucide-react';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { cx, IconButton } from '#/client/kit/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';

const HOLD_MS = 180;
const SLIDE_TO_START = 10;
const SLIDE_TO_LOCK = 40;
const MAX_HINT_RISE = 50;

interface MicrophoneButtonProps {
  isCoolingDown(): boolean;
  onStart(): void;
}

/** A tap, a hold and an upward slide all start the same recording, which goes on after the release. */
export function MicrophoneButton({ isCoolingDown, onStart }: MicrophoneButtonProps) {
  const [press, setPress] = useState<{ startY: number; slide: number; isLocked: boolean }>();
  const holdTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // One request per gesture: a refused microphone would otherwise be asked for again on every move.
  const hasStarted = useRef(false);
  useEffect(() => () => clearTimeout(holdTimer.current), []);

  const start = (haptic: 'tap' | 'send_voice') => {
    clearTimeout(holdTimer.current);
    if (hasStarted.current || isCoolingDown()) return;
    hasStarted.current = true;
    triggerHaptic(haptic);
    onStart();
  };
  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    hasStarted.current = false;
    if (isCoolingDown() || event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    setPress({ startY: event.clientY, slide: 0, isLocked: false });
    holdTimer.current = setTimeout(() => start('send_voice'), HOLD_MS);
  };
  const onPointerMove = (event: PointerEvent) => {
    if (!press) return;
    const slide = Math.max(0, press.startY - event.clientY);
    const isLocked = press.isLocked || slide >= SLIDE_TO_LOCK;
    if (slide > SLIDE_TO_START) start('send_voice');
    if (isLocked && !press.isLocked) triggerHaptic('send_voice');
    setPress({ ...press, slide, isLocked });
  };
  const release = () => {
    clearTimeout(holdTimer.current);
    setPress(undefined);
  };

  return (
    <div className="relative shrink-0">
      {press && (
        <span
          aria-hidden
          className={cx(
            'pointer-events-none absolute right-0 bottom-full mb-3 flex h-9 origin-right items-center gap-1.5 rounded-full px-3.5 text-xs font-bold whitespace-nowrap transition-[translate,scale] duration-300 ease-spring',
            press.isLocked ? 'accent scale-115' : 'bg-raised text-white',
          )}
          style={{ translate: `0 -${Math.min(MAX_HINT_RISE, press.slide)}px` }}
        >
          <Lock size={14} />
          {press.isLocked ? 'Locked 🔒' : 'Slide up to lock'}
          {!press.isLocked && <ChevronUp size={14} className="animate-bounce" />}
        </span>
      )}
      <IconButton
        label="Click, hold down, or slide up to record voice note"
        icon={Mic}
        variant="accent"
        onClick={(event) => {
          // A keyboard press has no pointer-down to begin its gesture.
          if (event.detail === 0) hasStarted.current = false;
          start('tap');
        }}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
        onPointerUp={release}
        onPointerCancel={release}
        onContextMenu={(event) => event.preventDefault()}
        className="touch-none!"
      />
    </div>
  );
}
