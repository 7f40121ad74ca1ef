/*
 * Draws the touch controls and passes presses on to the race. Steering, brake and gas are held:
 * they set a flag in `session.input` on press and clear it on release, and the next frame reads
 * it. Hop and horn act once per press and ignore the release. None of this goes through React
 * state, so a press does not render the component again.
 */
import { ArrowUp, ChevronLeft, ChevronRight } from 'lucide-react';
import { cx } from '#/client/kit/index.ts';
import { HoldButton } from '../../stage/HoldButton.tsx';
import { hop, type RaceSession } from '../play/session.ts';
import type { RaceInput } from '../rules/run.ts';
import { gameAudio } from '../sound/GameAudioEngine.ts';
import { RIVAL } from './records.ts';
import { SteeringWheel } from './SteeringWheel.tsx';

/**
 * The shared look of the pedals and buttons. Size and colour are left to each use.
 */
const PEDAL = 'flex items-center justify-center gap-1 rounded-card font-extrabold ring-1 ring-white/25 transition active:scale-95';

/** Acts on the press, not on the release, which a game would feel as a delay. */
const onTouch = (action: () => void) => (isHeld: boolean) => isHeld && action();

/** For the thumbs. Nothing in the HUD blurs what is behind it, which would cost more than the 3D view on a phone. */
export function DrivingControls({ session }: { session: RaceSession }) {
  // Makes the handler for one control. It must write into the existing `input` object, since the
  // frame loop keeps a reference to that one.
  const hold = (control: keyof RaceInput) => (isHeld: boolean) => {
    session.input[control] = isHeld;
  };
  // Shared by the steering wheel and the arrow button. Pressing both at once still gives one hop,
  // because `startHop` refuses a second in the air.
  const jump = onTouch(() => hop(session));
  // The outer layer lets touches through and only its direct children take them, so the gap
  // between the two groups does not block what lies beneath. The bottom padding includes the safe
  // area, which keeps the pedals clear of a phone's home indicator. With gas and brake held
  // together, the rules let the gas win while there is fuel.
  return (
    <div className="pointer-events-none absolute inset-x-0 bottom-0 flex items-end justify-between p-3 pb-[calc(env(safe-area-inset-bottom)+3.25rem)] *:pointer-events-auto sm:px-6 sm:pb-6">
      <div className="flex flex-col items-center gap-1.5 text-center text-2xs font-bold">
        <p className="rounded-full bg-black/60 px-2.5 py-0.5 whitespace-nowrap tabular-nums">{RIVAL} 1,253,218 ahead</p>
        <div className="rounded-media bg-black/60 px-2 py-1">
          <p className="text-soft">STEER</p>
          <div className="my-1 flex items-center gap-1.5">
            <HoldButton aria-label="Steer left" onHold={hold('steerLeft')} className={cx(PEDAL, 'h-18 w-[min(14vw,3.5rem)] bg-white/14')}>
              <ChevronLeft aria-hidden size={32} />
            </HoldButton>
            <HoldButton aria-label="Hop" title="Tap to Hop" onHold={jump} className="w-[min(14vw,3.5rem)] transition active:scale-90">
              <SteeringWheel />
            </HoldButton>
            <HoldButton aria-label="Steer right" onHold={hold('steerRight')} className={cx(PEDAL, 'h-18 w-[min(14vw,3.5rem)] bg-white/14')}>
              <ChevronRight aria-hidden size={32} />
            </HoldButton>
          </div>
          <p className="text-soft">↑ Tap center to Hop</p>
        </div>
      </div>
      <div className="grid grid-cols-[min(15.5vw,3.75rem)_min(18.5vw,4.5rem)] gap-2">
        <HoldButton
          onHold={onTouch(() => gameAudio.playLagosHorn())}
          className={cx(PEDAL, 'col-span-2 h-11 bg-black/60 text-xs whitespace-nowrap')}
        >
          🔊 HORN (PÒÒN!)
        </HoldButton>
        <div className="flex flex-col gap-2">
          <HoldButton aria-label="Hop over" title="Hop over debris" onHold={jump} className={cx(PEDAL, 'h-12 bg-black/60')}>
            <ArrowUp aria-hidden size={24} />
          </HoldButton>
          <HoldButton onHold={hold('brake')} className={cx(PEDAL, 'h-14 bg-red/85 text-xs')}>
            BRAKE
          </HoldButton>
        </div>
        <HoldButton onHold={hold('throttle')} className={cx(PEDAL, 'accent h-28 text-lg')}>
          GAS
        </HoldButton>
      </div>
    </div>
  );
}
