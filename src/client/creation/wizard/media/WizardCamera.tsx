import { Minus, Plus, SwitchCamera, Timer, Zap, ZapOff } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Button, CapturePreview, cx, type Facing, hasPicture, IconButton, Segments, useCapture, useRecorder } from '#/client/kit/index.ts';
import { notify, prefersReducedMotion } from '#/services/lib/index.ts';
import { StepFrame } from '../StepFrame.tsx';
import { addRecording, addSnapshot } from './importMedia.ts';

const RECORDER_MIME_TYPES = ['video/mp4', 'video/webm;codecs=vp8,opus', 'video/webm;codecs=vp9,opus', 'video/webm'];
const MAX_SECONDS = 30;
const MAX_ZOOM = 5;
const ZOOM_STEP = 0.5;
const NEXT_TIMER = { 0: 3, 3: 5, 5: 0 } as const;

const FACINGS = [
  { value: 'user', label: 'Front' },
  { value: 'environment', label: 'Back' },
] as const;
const MODES = [
  { value: 'photo', label: 'Photo' },
  { value: 'video', label: 'Video' },
] as const;

const CHIP = 'glass absolute top-3 rounded-full px-3 py-1.5 text-xs font-bold text-white tabular-nums';

/** The centred square of the live frame as a JPEG data URL. */
function takeSnapshot(video: HTMLVideoElement, isMirrored: boolean): string | undefined {
  const side = Math.min(video.videoWidth, video.videoHeight);
  const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side });
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  if (isMirrored) context.setTransform(-1, 0, 0, 1, side, 0);
  context.drawImage(video, (video.videoWidth - side) / 2, (video.videoHeight - side) / 2, side, side, 0, 0, side, side);
  return canvas.toDataURL('image/jpeg');
}

/** Fades from white over the whole window. It is not rendered by the camera, which closes with the snapshot. */
function flashScreen(): void {
  if (prefersReducedMotion()) return;
  const veil = Object.assign(document.createElement('div'), { className: 'pointer-events-none fixed inset-0 z-50 bg-white' });
  document.body.append(veil);
  veil.animate({ opacity: [1, 0] }, { delay: 80, duration: 250 }).onfinish = () => veil.remove();
}

/** Takes one square photo or one short video, adds it to the selection and closes. */
export function WizardCamera({ onClose }: { onClose(): void }) {
  const preview = useRef<HTMLVideoElement>(null);
  const [{ facing, zoom }, setLens] = useState<{ facing: Facing; zoom: number }>({ facing: 'user', zoom: 1 });
  const [mode, setMode] = useState<'photo' | 'video'>('photo');
  const [isTorchOn, setTorchOn] = useState(false);
  const [timer, setTimer] = useState<keyof typeof NEXT_TIMER>(0);
  const [countdown, setCountdown] = useState(0);

  const capture = useCapture({
    video: { height: { ideal: 1080 } },
    audio: true,
    facing,
    onFailure(reason) {
      notify(
        reason === 'unsupported' ? 'Your browser does not support camera capture.' : 'Camera blocked or not supported by browser.',
        'error',
      );
      onClose();
    },
  });
  const onRecordingFailed = () => notify('Recording failed. Please try again.', 'error');
  const recorder = useRecorder({
    capture,
    maxSeconds: MAX_SECONDS,
    mimeTypes: RECORDER_MIME_TYPES,
    videoBitsPerSecond: 2_500_000,
    audioBitsPerSecond: 128_000,
    onDone({ file }) {
      if (file.size === 0) return onRecordingFailed();
      addRecording(file);
      onClose();
    },
    onFailure: onRecordingFailed,
  });
  const isRecording = recorder.state === 'recording';

  async function capturePhoto() {
    const video = preview.current;
    const photo = video && (await hasPicture(video)) && takeSnapshot(video, facing === 'user');
    const wasClosed = !video?.isConnected;
    if (wasClosed) return;
    if (!photo) return notify('Snapshot failed.', 'error');
    flashScreen();
    addSnapshot(photo);
    onClose();
  }

  const countDown = useEffectEvent(() => {
    setCountdown(countdown - 1);
    if (countdown === 1) capturePhoto();
  });
  useEffect(() => {
    if (countdown === 0) return;
    const tick = setTimeout(countDown, 1000);
    return () => clearTimeout(tick);
  }, [countdown]);

  function pressShutter() {
    if (isRecording) recorder.stop();
    else if (mode === 'video') recorder.start();
    else if (timer > 0) setCountdown(timer);
    else capturePhoto();
  }
  function changeMode(next: typeof mode) {
    if (next === 'photo') recorder.stop();
    setCountdown(0);
    setMode(next);
  }
  function face(next: Facing) {
    // The other camera ends a recording.
    if (next !== facing) recorder.stop();
    setLens({ facing: next, zoom: 1 });
  }
  const zoomBy = (step: number) => setLens({ facing, zoom: zoom + step });
  const shutterLabel = recorder.isStopping ? 'SAVING…' : mode === 'photo' ? 'TAP TO SNAP' : isRecording ? 'TAP TO STOP' : 'TAP TO RECORD';

  return (
    <StepFrame
      title="In-App Camera"
      exit="Close"
      onExit={onClose}
      action={
        <IconButton label="Toggle Torch/Flash" icon={isTorchOn ? Zap : ZapOff} pressed={isTorchOn} onClick={() => setTorchOn(!isTorchOn)} />
      }
      footer={
        <Button disabled={recorder.isStopping} onClick={onClose}>
          Back to Gallery
        </Button>
      }
    >
      <div className="grid min-h-48 flex-1 place-items-center [container-type:size]">
        <div className="relative size-[100cqmin] overflow-hidden rounded-media bg-panel">
          <div className="size-full transition-transform" style={{ scale: zoom }}>
            <CapturePreview ref={preview} capture={capture} className="size-full" />
          </div>
          <div className="absolute inset-x-1/3 inset-y-0 border-x border-white/25" />
          <div className="absolute inset-x-0 inset-y-1/3 border-y border-white/25" />
          {isRecording && !recorder.isStopping && (
            <p className={cx(CHIP, 'left-3 flex items-center gap-1.5')}>
              <span className="size-2 rounded-full bg-red" />
              REC {recorder.seconds}s / {MAX_SECONDS}s
            </p>
          )}
          {isTorchOn && <p className={cx(CHIP, 'right-3')}>Flash On</p>}
          {countdown > 0 && (
            <p role="timer" className="absolute inset-0 grid place-items-center bg-black/35 text-5xl font-extrabold text-white">
              {countdown}
            </p>
          )}
          <div className="glass absolute bottom-3 left-1/2 flex -translate-x-1/2 items-center rounded-full text-sm font-bold text-white tabular-nums">
            <IconButton label="Zoom out" icon={Minus} iconSize={16} disabled={zoom <= 1} onClick={() => zoomBy(-ZOOM_STEP)} />
            {zoom.toFixed(1)}x
            <IconButton label="Zoom in" icon={Plus} iconSize={16} disabled={zoom >= MAX_ZOOM} onClick={() => zoomBy(ZOOM_STEP)} />
          </div>
        </div>
      </div>
      <div className="grid grid-cols-2 gap-3">
        <Segments label="Camera" options={FACINGS} value={facing} onChange={face} />
        <Segments label="Capture mode" options={MODES} value={mode} onChange={changeMode} />
      </div>
      <div className="grid grid-cols-3 justify-items-center pt-2">
        <Button
          icon={Timer}
          aria-label={`Timer: ${timer ? `${timer}s` : 'Off'}`}
          onClick={() => setTimer(NEXT_TIMER[timer])}
          className="mt-4"
        >
          {timer ? `${timer}s` : 'Off'}
        </Button>
        <button
          type="button"
          disabled={!capture.stream || countdown > 0 || recorder.isStopping}
          onClick={pressShutter}
          className="grid justify-items-center gap-2 rounded-card text-2xs font-bold tracking-wider text-muted disabled:opacity-45"
        >
          <span className="grid size-19 place-items-center rounded-full ring-4 ring-white ring-inset">
            <span
              className={cx(
                'size-15 transition-transform',
                mode === 'video' ? 'bg-red' : 'accent',
                isRecording ? 'scale-55 rounded-card' : 'rounded-full',
              )}
            />
          </span>
          {shutterLabel}
        </button>
        <IconButton
          label="Flip Camera"
          icon={SwitchCamera}
          variant="soft"
          onClick={() => face(facing === 'user' ? 'environment' : 'user')}
          className="mt-4"
        />
      </div>
    </StepFrame>
  );
}
