/*
 * Controls a voice note in progress: delete, pause or resume, and send. While recording it shows
 * the live level; while paused it swaps that for `Preview`, which plays what has been captured so
 * far. The recorder itself belongs to the parent and is only driven from here. Resuming unmounts
 * the preview, and its effect cleanup stops the playback.
 */
import { ArrowUp, Mic, Pause, Play, Trash2 } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { Button, IconButton, ProgressBar, useOwnPresses } from '#/client/kit/index.ts';
import { formatDuration, releaseSource } from '#/services/lib/index.ts';
import { useSettled } from '../useSettled.ts';
import { LevelMeter } from './LevelMeter.tsx';
import type { VoiceRecorder } from './useVoiceRecorder.ts';

interface RecordingPanelProps {
  recorder: VoiceRecorder;
  viewOnceToggle: ReactNode;
  onSend(): Promise<void>;
}

/** Replaces the text bar while a voice note is being recorded or is paused. */
export function RecordingPanel({ recorder, viewOnceToggle, onSend }: RecordingPanelProps) {
  const isPaused = recorder.recordingState === 'paused';
  // Never set back, so one press disables the send button for as long as this panel is mounted.
  const [isFinishing, setIsFinishing] = useState(false);
  // The value never changes, so this is false for the first 500 ms after mount and true from then
  // on.
  const isSettled = useSettled(true);
  // The send button appears under the finger that holds the microphone.
  const ownPresses = useOwnPresses();

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would not shrink with the column
    <div role="group" aria-label="Voice note" className="flex flex-col gap-2 px-3 py-2" {...ownPresses}>
      <div className="flex h-12 items-center gap-3 rounded-full bg-card px-4">
        {isPaused ? <Preview recorder={recorder} /> : <span aria-hidden className="size-2.5 shrink-0 animate-pulse rounded-full bg-red" />}
        <span role="timer" className="min-w-9 font-bold text-white tabular-nums">
          {formatDuration(recorder.recordingSeconds)}
        </span>
        {!isPaused && <LevelMeter stream={recorder.stream} seconds={recorder.recordingSeconds} />}
      </div>
      <div className="mt-[var(--bottom-stack,0px)] grid grid-cols-[1fr_auto_1fr] items-center">
        <IconButton label="Delete voice note" icon={Trash2} variant="faint" onClick={recorder.cancelRecording} />
        <Button
          autoFocus
          icon={isPaused ? Mic : Pause}
          onClick={isPaused ? recorder.resumeRecording : recorder.pauseRecording}
          className="w-32"
        >
          {isPaused ? 'Resume' : 'Pause'}
        </Button>
        <div className="flex justify-end gap-1">
          {viewOnceToggle}
          <IconButton
            label="Send voice note"
            icon={ArrowUp}
            variant="accent"
            disabled={isFinishing || !isSettled}
            onClick={() => {
              setIsFinishing(true);
              onSend();
            }}
          />
        </div>
      </div>
    </div>
  );
}

/**
 * `file` is also the playing state: set while the preview plays, undefined when it is stopped.
 */
function Preview({ recorder }: { recorder: VoiceRecorder }) {
  const { recordingSeconds, recorded } = recorder;
  const [file, setFile] = useState<Blob>();
  const [previewProgress, setPreviewProgress] = useState(0);

  useEffect(() => {
    if (!file) return;
    const url = URL.createObjectURL(file);
    const audio = new Audio(url);
    // Clears only its own file. Stopping early can make `play()` reject late, and that must not
    // end a preview started since.
    const end = () => setFile((current) => (current === file ? undefined : current));
    audio.ontimeupdate = () => {
      // A recorded blob often reports an infinite duration, so the timer's seconds stand in, at
      // least 1 to avoid dividing by zero. After 2 of 8 seconds the bar is at 25 percent.
      const length = Number.isFinite(audio.duration) && audio.duration > 0 ? audio.duration : Math.max(1, recordingSeconds);
      setPreviewProgress((audio.currentTime / length) * 100);
    };
    audio.onended = end;
    audio.onerror = end;
    audio.play().catch(end);
    return () => {
      // Detached first, so that releasing the element cannot move the bar any more. The URL is
      // revoked last, when the element has let go of it.
      audio.ontimeupdate = null;
      releaseSource(audio);
      URL.revokeObjectURL(url);
    };
  }, [file, recordingSeconds]);

  const togglePreviewPlay = () => {
    // Fetched on every press, so the preview includes what was recorded since the last pause. An
    // empty capture does not start playback.
    const captured = recorded();
    setPreviewProgress(0);
    setFile(!file && captured?.size ? captured : undefined);
  };
  return (
    <>
      <IconButton
        label={file ? 'Stop preview' : 'Play preview'}
        icon={file ? Pause : Play}
        iconSize={18}
        onClick={togglePreviewPlay}
        className="-mr-2 -ml-3 [&_svg]:fill-current"
      />
      <ProgressBar label="Preview position" percent={file ? previewProgress : 100} className="flex-1" />
    </>
  );
}
