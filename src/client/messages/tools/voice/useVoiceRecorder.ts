import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { type RecorderFailure, useRecorder } from '#/client/kit/index.ts';
import { formatDuration, notify } from '#/services/lib/index.ts';
import type { VoiceNote } from '../types.ts';

const CONSTRAINTS = [{ audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true } }, { audio: true }];
/** Without slices, Chromium writes a length of 1 ms into a recording that was paused, and players then cannot seek in it. */
const TIME_SLICE_MS = 1000;

const FAILURES: Record<RecorderFailure, { notice: string; log?: string }> = {
  denied: { notice: 'Microphone access is required to record voice notes.', log: 'Microphone access denied or unavailable' },
  unsupported: { notice: 'Microphone device is not accessible.' },
  recorder: { notice: 'Could not start audio recorder on this device.', log: 'MediaRecorder initialization error' },
};

function onFailure(reason: RecorderFailure, error: unknown): void {
  const { notice, log } = FAILURES[reason];
  if (log) console.warn(log, error);
  notify(notice, 'error');
}

export type VoiceRecorder = ReturnType<typeof useVoiceRecorder>;

/** `onInterrupted` receives a recording that was neither finished nor deleted: the chat closed, or the microphone was lost. */
export function useVoiceRecorder(onInterrupted: (note: VoiceNote) => void) {
  const isFinishing = useRef(false);
  const rescue = (file: Blob | undefined, seconds: number) => {
    if (file?.size) onInterrupted({ file, duration: formatDuration(Math.max(1, seconds)) });
  };
  const recorder = useRecorder({
    constraints: CONSTRAINTS,
    timeSliceMs: TIME_SLICE_MS,
    onFailure,
    onDone({ file, seconds }) {
      if (!isFinishing.current) rescue(file, seconds);
    },
  });
  const onUnmount = useEffectEvent(() => rescue(recorder.recorded(), recorder.seconds));
  // A layout effect's cleanup runs before the one in which `useRecorder` discards the recording.
  useLayoutEffect(() => () => onUnmount(), []);

  return {
    recordingState: recorder.state === 'requesting' ? 'idle' : recorder.state,
    recordingSeconds: recorder.seconds,
    stream: recorder.stream,
    recorded: recorder.recorded,
    startRecording() {
      if (recorder.state === 'idle') recorder.start();
    },
    pauseRecording: recorder.pause,
    resumeRecording: recorder.resume,
    cancelRecording: recorder.cancel,
    /** Resolves to undefined if the recording was cancelled meanwhile, or is empty. */
    async finishRecording(): Promise<VoiceNote | undefined> {
      isFinishing.current = true;
      const recording = await recorder.stop();
      isFinishing.current = false;
      if (recording?.file.size) return { file: recording.file, duration: formatDuration(recording.seconds) };
      if (recording) notify('The voice recording could not be prepared. Please record it again.', 'error');
    },
  };
}
