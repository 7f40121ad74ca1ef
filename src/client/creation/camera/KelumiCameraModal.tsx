import { ImageUp, Music2, Plus, Sparkles, X } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { CapturePreview, cx, DemoNote, type Facing, FullScreen, IconButton, useCapture } from '#/client/kit/index.ts';
import { notify, releaseSource } from '#/services/lib/index.ts';
import { openUploadWizard } from '#/services/state/overlays.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { closeHeldWizard } from '../wizard/draft.ts';
import { CameraSettings } from './CameraSettings.tsx';

const DURATIONS_MS = { '3m': 180_000, '60s': 60_000, '15s': 15_000, Photo: 15_000 };
type Duration = keyof typeof DURATIONS_MS;

const FALLBACK_SOUND = '/zuzuzoz_aradureri_vizur.mp4';
const EFFECTS_THUMBNAIL: string = import.meta.env.VITE_CAMERA_EFFECTS_THUMBNAIL || '/demo/indigo.jpg';
const TICK_MS = 100;
const RING_LENGTH = 226;

interface KelumiCameraModalProps {
  initialSound?: { title: string; audioUrl?: string; videoUrl?: string };
  onClose(): void;
}

/** A live camera preview that leads to the upload wizard. It records nothing. */
export default function KelumiCameraModal({ initialSound, onClose }: KelumiCameraModalProps) {
  const [sound, setSound] = useState(initialSound);
  const [facing, setFacing] = useState<Facing>('user');
  const [duration, setDuration] = useState<Duration>('15s');
  const [isRunning, setRunning] = useState(false);
  const capture = useCapture({ video: true, facing });

  const soundUrl = sound && resolveMediaUrl(sound.audioUrl || sound.videoUrl || FALLBACK_SOUND);
  useEffect(() => {
    if (!isRunning || !soundUrl) return;
    const audio = new Audio(soundUrl);
    audio.play().catch(() => undefined);
    return () => releaseSource(audio);
  }, [isRunning, soundUrl]);

  const endRing = () => {
    setRunning(false);
    notify('Camera recording is not available here yet. Use Upload to select a real video.', 'gold');
  };
  const flip = () => {
    setRunning(false);
    setSound(initialSound);
    setFacing(facing === 'user' ? 'environment' : 'user');
  };
  const detachSound = () => {
    setSound(undefined);
    notify('Sound detached', 'gold');
  };
  const upload = () => {
    onClose();
    closeHeldWizard();
    openUploadWizard('reels');
  };

  return (
    <FullScreen open bare title="Camera" onClose={onClose}>
      <div className="relative size-full overflow-hidden bg-black text-white">
        <CapturePreview capture={{ ...capture, facing: 'environment' }} className="size-full brightness-95" />
        <div className="absolute inset-0 bg-linear-to-b from-black/55 via-transparent via-30% to-black/70" />
        <CameraSettings onFlip={flip} />

        <div className="absolute inset-x-3 top-[calc(env(safe-area-inset-top)+0.75rem)] grid grid-cols-[2.75rem_1fr_2.75rem] gap-2">
          <IconButton label="Close camera" icon={X} variant="glass" onClick={onClose} />
          <div className="glass flex max-w-full min-w-0 items-center justify-self-center rounded-full pl-4 text-sm font-bold">
            <Music2 aria-hidden size={16} className="mr-2 shrink-0 text-amber" />
            <span className="truncate">{sound?.title ?? 'Add Sound'}</span>
            {sound ? (
              <IconButton label="Detach sound" icon={X} iconSize={16} onClick={detachSound} />
            ) : (
              <IconButton label="Add a sound" icon={Plus} iconSize={16} onClick={() => notify('Pick a sound from audio library 🎵')} />
            )}
          </div>
        </div>

        <DemoNote variant="glass" className="absolute top-[calc(env(safe-area-inset-top)+4.5rem)] right-20 left-3">
          This camera does not record{sound && ', and the sound is not added'}. Tap Upload to make your reel.
        </DemoNote>

        <div className="absolute inset-x-0 bottom-0 flex flex-col gap-5 pb-[calc(env(safe-area-inset-bottom)+1.75rem)]">
          <div className="flex justify-center gap-2">
            {(Object.keys(DURATIONS_MS) as Duration[]).map((choice) => (
              <button
                key={choice}
                type="button"
                aria-pressed={choice === duration}
                disabled={isRunning}
                onClick={() => setDuration(choice)}
                className={cx('touch-target h-8 rounded-full px-3.5 text-sm font-bold', choice === duration && 'bg-white text-ground')}
              >
                {choice}
              </button>
            ))}
          </div>
          <div className="flex items-center justify-evenly text-xs font-bold">
            <button
              type="button"
              onClick={() => notify('Effects gallery opened ✨')}
              className="flex flex-col items-center gap-1.5 rounded-card"
            >
              <span className="relative grid size-12 place-items-center overflow-hidden rounded-card ring-1 ring-white/40">
                <img src={EFFECTS_THUMBNAIL} alt="" className="absolute inset-0 size-full object-cover brightness-60" />
                <Sparkles aria-hidden size={20} className="relative" />
              </span>
              Effects
            </button>
            <button
              type="button"
              aria-label={isRunning ? 'Stop' : 'Record'}
              onClick={isRunning ? endRing : () => setRunning(true)}
              className="relative grid size-20 place-items-center rounded-full border-5 border-white/85"
            >
              {isRunning && <Ring durationMs={DURATIONS_MS[duration]} onFull={endRing} />}
              <span
                className={cx('size-15 bg-red transition-transform duration-200', isRunning ? 'scale-60 rounded-card' : 'rounded-full')}
              />
            </button>
            <button type="button" onClick={upload} className="flex flex-col items-center gap-1.5 rounded-card">
              <span className="glass grid size-12 place-items-center rounded-card ring-1 ring-white/40">
                <ImageUp aria-hidden size={22} />
              </span>
              Upload
            </button>
          </div>
        </div>
      </div>
    </FullScreen>
  );
}

/** Fills clockwise over `durationMs`, starting when it mounts. */
function Ring({ durationMs, onFull }: { durationMs: number; onFull(): void }) {
  const [elapsedMs, setElapsedMs] = useState(0);
  const tick = useEffectEvent(() => (elapsedMs + TICK_MS >= durationMs ? onFull() : setElapsedMs(elapsedMs + TICK_MS)));
  useEffect(() => {
    const timer = setInterval(() => tick(), TICK_MS);
    return () => clearInterval(timer);
  }, []);
  return (
    <svg aria-hidden viewBox="0 0 80 80" className="absolute -inset-[6.5px] size-[5.1875rem] -rotate-90">
      <circle
        cx={40}
        cy={40}
        r={36}
        strokeWidth={5}
        strokeDasharray={RING_LENGTH}
        strokeDashoffset={RING_LENGTH * (1 - elapsedMs / durationMs)}
        className="fill-none stroke-red transition-[stroke-dashoffset] duration-100 ease-linear"
      />
    </svg>
  );
}
