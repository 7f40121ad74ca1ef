/*
 * Shows two stages of making a voice comment: a recording in progress, and a finished one that can
 * be played, discarded or posted. Both panels read their state and actions from the same voice
 * object, so they hold no recording logic themselves. The review panel also receives the finished
 * note and turns its file into a URL for the player.
 */
import { Pause, Play, Trash2 } from 'lucide-react';
import { Button, IconButton, ProgressBar, type Recording, useAudioPlayer, useObjectUrl } from '#/client/kit/index.ts';
import { formatDuration } from '#/services/lib/index.ts';
import { MAX_NOTE_SECONDS, type VoiceState } from './useVoiceComment.ts';

/**
 * Has no left padding, because each panel adds its own to suit its first element.
 */
const PANEL = 'flex min-h-13 items-center gap-3 rounded-card bg-card py-1 pr-1.5';

/**
 * The elapsed time comes from `voice.seconds`, so no timer runs here. "Max 30s" is fixed text
 * beside a limit taken from MAX_NOTE_SECONDS: change them together.
 */
export function RecordingPanel({ voice }: { voice: VoiceState }) {
  return (
    <div className={`${PANEL} pl-4`}>
      <span aria-hidden className="size-3 shrink-0 animate-pulse rounded-full bg-red" />
      <div className="min-w-0 flex-1">
        <p role="status" className="truncate text-xs font-bold text-red-soft">
          RECORDING VOICE...
        </p>
        <p className="text-sm text-white tabular-nums">
          {formatDuration(voice.seconds)} / {formatDuration(MAX_NOTE_SECONDS)} <span className="text-muted">Max 30s</span>
        </p>
      </div>
      <Button variant="danger" onClick={voice.stopVoiceRecording}>
        Stop
      </Button>
    </div>
  );
}

/** Lets the user listen to the recording before posting it. */
export function ReviewPanel({ voice, note }: { voice: VoiceState; note: Recording }) {
  const url = useObjectUrl(note.file);
  // The button only toggles, without the seek to 0 that a posted voice note does on stop. At 3 of
  // 12 seconds the bar below is at 25 percent, and a duration of 0 shows 0 instead of dividing by
  // it.
  const { playing, time, duration, toggle: toggleReviewPlayback } = useAudioPlayer(url, note.seconds);
  return (
    <div className={`${PANEL} pl-1.5`}>
      <IconButton
        label={playing ? 'Pause' : 'Play'}
        icon={playing ? Pause : Play}
        variant="accent"
        iconSize={18}
        onClick={toggleReviewPlayback}
      />
      <div className="min-w-0 flex-1">
        <p className="truncate text-sm font-bold text-white">Review Recording</p>
        <div className="flex items-center gap-2">
          <ProgressBar percent={duration > 0 ? (time / duration) * 100 : 0} label="Playback position" className="flex-1" />
          <span className="text-xs text-muted tabular-nums">{formatDuration(note.seconds)}</span>
        </div>
      </div>
      <IconButton label="Discard" icon={Trash2} variant="faint" iconSize={19} disabled={voice.isPosting} onClick={voice.discardVoiceNote} />
      <Button variant="accent" title="Post Voice Reply" loading={voice.isPosting} onClick={voice.postVoiceNote}>
        Post
      </Button>
    </div>
  );
}
