/*
 * Runs a reaction take from countdown to finished file. Toggling starts the countdown, whose last
 * tick resets the log and starts the recorder, and the recorder's callback stores the file. Pauses
 * of the reel are meanwhile added to a timeline kept in a ref, since they need no render.
 * Finishing stops whatever is running and returns the file together with that timeline.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type Capture, useRecorder } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import type { ReactionLayout, ReactionTimelineEvent } from './reactionRecord.ts';

const MAX_SECONDS = 180;
const COUNTDOWN_SECONDS = 3;
const MIME_TYPES = ['video/webm;codecs=vp8,opus', 'video/webm', 'video/mp4'];

interface FinishedTake {
  file: Blob;
  timeline: ReactionTimelineEvent[];
}

/** The countdown, the recording and the timeline of the reel's pauses during it. */
export function useReactionTake(capture: Capture, layoutMode: ReactionLayout, isReelPaused: boolean) {
  const [countdown, setCountdown] = useState<number>();
  const [file, setFile] = useState<Blob>();
  // startedAt is in milliseconds from performance.now, while timeline entries are in seconds.
  // isPosting silences the ready-to-post notice when the take is stopped by posting it.
  const log = useRef({ startedAt: 0, timeline: [] as ReactionTimelineEvent[], isPosting: false });
  const recorder = useRecorder({
    capture,
    mimeTypes: MIME_TYPES,
    timeSliceMs: 250,
    maxSeconds: MAX_SECONDS,
    onDone({ file: recorded, seconds }) {
      // Returning early leaves the file undefined, so an empty recording does not count as ready.
      if (recorded.size === 0) return notify('Nothing was recorded. Please try again.', 'error');
      setFile(recorded);
      if (!log.current.isPosting) notify('Reaction recorded. Ready to post.', 'gold', { subject: 'reaction' });
      if (seconds >= MAX_SECONDS) notify('Reached 3-minute max reaction limit.', 'gold');
    },
    onFailure(_reason, error) {
      console.error('MediaRecorder start error:', error);
      notify('Could not record. Allow the camera and microphone, then try again.', 'error');
    },
  });
  const isRecording = recorder.state === 'recording';
  const eventAt = (t: number): ReactionTimelineEvent => ({ t, isReelPaused, layoutMode, isExpanded: layoutMode === 'full' });

  // With 3 shown, the ticks set 2, then 1, then undefined, so recording starts three seconds after
  // the press. The log is replaced before the recorder starts, which gives each take its own
  // timeline with an entry at 0.
  const tick = useEffectEvent((shown: number) => {
    if (shown > 1) return setCountdown(shown - 1);
    setCountdown(undefined);
    setFile(undefined);
    log.current = { startedAt: performance.now(), timeline: [eventAt(0)], isPosting: false };
    recorder.start();
  });
  // Each new value schedules one timeout. The cleanup cancels it on unmount, so closing the
  // recorder during the countdown does not start a recording.
  useEffect(() => {
    if (countdown === undefined) return;
    const timer = setTimeout(() => tick(countdown), 1000);
    return () => clearTimeout(timer);
  }, [countdown]);

  // Follows the reel rather than the pause button, because a tap on the reel itself pauses it too.
  const logPause = useEffectEvent((isPaused: boolean) => {
    const { startedAt, timeline } = log.current;
    // A pause 4.2 seconds into a take adds an entry with t 4.2. Comparing with the last entry
    // avoids logging the same state twice.
    if (isRecording && timeline.at(-1)?.isReelPaused !== isPaused) timeline.push(eventAt((performance.now() - startedAt) / 1000));
  });
  useEffect(() => logPause(isReelPaused), [isReelPaused]);

  return {
    countdown,
    isRecording,
    seconds: recorder.seconds,
    isReady: file !== undefined,
    toggle: () => (isRecording ? void recorder.stop() : setCountdown(COUNTDOWN_SECONDS)),
    discard: () => setFile(undefined),
    /** Stops a running take and waits for its data. Resolves to undefined if nothing was recorded. */
    async finish(): Promise<FinishedTake | undefined> {
      // Must be set before stopping, because onDone reads it.
      log.current.isPosting = true;
      // A take that was still running supplies its file through stop. Otherwise the file stored
      // earlier is used.
      const recorded = (await recorder.stop())?.file ?? file;
      return recorded?.size ? { file: recorded, timeline: log.current.timeline } : undefined;
    },
  };
}
