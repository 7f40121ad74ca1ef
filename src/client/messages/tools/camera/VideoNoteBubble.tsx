/*
 * Shows a video note in the message list, with a title badge above and its duration below.
 */
import { cx } from '#/client/kit/index.ts';
import { DEMO_MEDIA } from '../settings.ts';
import type { NoteBubbleProps } from '../types.ts';
import { RoundVideo } from './RoundVideo.tsx';

const BADGE = 'glass absolute left-1/2 -translate-x-1/2 rounded-full px-2 py-0.5 text-2xs font-bold whitespace-nowrap text-white';

export function VideoNoteBubble({ message, isMe }: NoteBubbleProps) {
  // The first address present wins, with the demo clip as the last resort. `ml-auto` moves the
  // user's own notes to the right.
  return (
    <RoundVideo src={message.videoUrl ?? message.url ?? DEMO_MEDIA.video_note} className={cx('size-36 sm:size-44', isMe && 'ml-auto')}>
      <span className={cx(BADGE, 'top-3.5')}>Video Note</span>
      <span className={cx(BADGE, 'bottom-3.5 tabular-nums')}>{message.duration ?? '0:10'}</span>
    </RoundVideo>
  );
}
