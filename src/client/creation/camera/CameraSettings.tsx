import { Palette, Sparkles, SwitchCamera, Timer, Zap, ZapOff } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';

const TIMERS = [0, 3, 10];
const SPEEDS = ['1x', '2x', '0.5x'];
/** The veil that each filter lays over the preview. */
const FILTERS: Record<string, string> = { Normal: '', Vintage: 'bg-amber/20 mix-blend-color', Vibrant: 'bg-red-soft/10' };

const announce = (text: string) => notify(text, 'success', { subject: 'camera setting' });

const after = <Value,>(values: Value[], value: Value): Value => values[(values.indexOf(value) + 1) % values.length] ?? value;

/** The column of capture settings, and the veils that they lay over the preview. */
export function CameraSettings({ onFlip }: { onFlip(): void }) {
  const [isFlashOn, setFlashOn] = useState(false);
  const [timer, setTimer] = useState(0);
  const [speed, setSpeed] = useState('1x');
  const [filter, setFilter] = useState('Normal');
  const [isBeautified, setBeautified] = useState(true);

  const cycleTimer = () => {
    const next = after(TIMERS, timer);
    setTimer(next);
    announce(next ? `Timer set to ${next}s ⏱️` : 'Timer off');
  };
  const cycleSpeed = () => {
    const next = after(SPEEDS, speed);
    setSpeed(next);
    announce(`Recording speed: ${next}`);
  };
  const cycleFilter = () => {
    const next = after(Object.keys(FILTERS), filter);
    setFilter(next);
    announce(`Filter: ${next} 🎨`);
  };
  const toggleBeautify = () => {
    setBeautified(!isBeautified);
    announce(isBeautified ? 'Beautify off' : 'Beautify on ✨');
  };

  return (
    <>
      <div className={cx('pointer-events-none absolute inset-0', FILTERS[filter])} />
      {isFlashOn && <div className="pointer-events-none absolute inset-0 bg-white/20" />}
      <div className="absolute top-[calc(env(safe-area-inset-top)+4.75rem)] right-2 bottom-44 flex flex-col gap-[10px] overflow-y-auto [scrollbar-width:none]">
        <Setting label="Flip" onClick={onFlip}>
          <SwitchCamera size={20} />
        </Setting>
        <Setting label={isFlashOn ? 'On' : 'Off'} name="Flash" isOn={isFlashOn} onClick={() => setFlashOn(!isFlashOn)}>
          {isFlashOn ? <Zap size={20} /> : <ZapOff size={20} />}
        </Setting>
        <Setting label={timer ? `${timer}s` : 'Timer'} isOn={timer > 0} onClick={cycleTimer}>
          <Timer size={20} />
        </Setting>
        <Setting label="Speed" onClick={cycleSpeed}>
          {speed}
        </Setting>
        <Setting label="Filters" isOn={filter !== 'Normal'} onClick={cycleFilter}>
          <Palette size={20} />
        </Setting>
        <Setting label="Beautify" isOn={isBeautified} onClick={toggleBeautify}>
          <Sparkles size={20} />
        </Setting>
      </div>
    </>
  );
}

interface SettingProps {
  label: string;
  /** The accessible name, where the label alone does not say what is set. */
  name?: string;
  isOn?: boolean;
  onClick(): void;
  children: ReactNode;
}

function Setting({ label, name, isOn, onClick, children }: SettingProps) {
  return (
    <button
      type="button"
      aria-label={name}
      aria-pressed={isOn}
      onClick={onClick}
      className="flex w-14 shrink-0 flex-col items-center gap-1 rounded-card"
    >
      <span
        aria-hidden
        className={cx('grid size-[44px] shrink-0 place-items-center rounded-full text-sm font-extrabold', isOn ? 'accent' : 'glass')}
      >
        {children}
      </span>
      <span className="text-2xs font-bold text-shadow-lg text-shadow-black/60">{label}</span>
    </button>
  );
}
