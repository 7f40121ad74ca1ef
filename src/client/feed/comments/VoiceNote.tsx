/*
 * Renders one voice comment as a row with a play or stop button, a waveform and a time label. The
 * length text is parsed into seconds, which go to the audio player hook and also scale the label.
 * The time and duration that the hook returns become one fraction, which decides both how many
 * bars are coloured and how many seconds are shown.
 */
import { Play, Square } from 'lucide-react';
import { cx, IconButton, useAudioPlayer } from '#/client/kit/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';

/** Bar heights in percent. The waveform is decorative and the same for every note. */
const BARS = [20, 50, 30, 70, 40, 80, 50, 90, 40, 70, 30, 60, 40, 80, 60, 30, 50, 40, 20].map((height, index) => ({ height, index }));

const UNKNOWN_LENGTH = '0:15';

/** Plays a voice comment. `length` is formatted like "0:08". */
export function VoiceNote({ src, length = UNKNOWN_LENGTH }: { src: string; length?: string }) {
  // "0:08" gives 8. Text without a colon gives NaN, which becomes 0.
  const total = Number(length.split(':')[1]) || 0;
  const { playing, time, duration, toggle, seek } = useAudioPlayer(resolveMediaUrl(src), total);
  // At 2 of 8 seconds this is 0.25, which colours the first five of the 19 bars and shows "02s".
  // It drops to 0 on stop, so the bars clear.
  const progress = playing && duration > 0 ? Math.min(1, time / duration) : 0;
  const toggleVoicePlayback = () => {
    toggle();
    // `playing` is still the value from before the toggle, so the rewind happens only on stop and
    // the next play starts at the beginning.
    if (playing) seek(0);
  };
  return (
    <div data-own-press className="mt-1.5 flex w-fit max-w-full items-center gap-2.5 rounded-full bg-card py-1 pr-4 pl-1">
      <IconButton
        label={playing ? 'Stop voice note' : 'Play voice note'}
        icon={playing ? Square : Play}
        iconSize={15}
        variant="accent"
        onClick={toggleVoicePlayback}
        className="size-9! [&_svg]:fill-current"
      />
      <span aria-hidden className="flex h-7 items-center gap-[3px]">
        {BARS.map(({ height, index }) => (
          <span
            key={index}
            className={cx('w-[3px] rounded-full', progress > index / BARS.length ? 'bg-amber' : 'bg-white/25')}
            style={{ height: `${height}%` }}
          />
        ))}
      </span>
      <span className="w-8 text-right text-xs text-muted tabular-nums">
        {playing ? `${String(Math.min(total, Math.ceil(progress * total))).padStart(2, '0')}s` : length}
      </span>
    </div>
  );
}
