/*
 * Shows an audio post's title and artist, or a fixed text when it has no track, above the
 * browser's own audio controls.
 */
import { Music } from 'lucide-react';
import { useRef } from 'react';
import type { FeedPost } from '#/services/records.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { usePauseWhileHeld } from '../video/usePauseWhileHeld.ts';

/** The player of an audio post. */
export default function AudioPanel({ url, track }: { url: string; track: FeedPost['audioTrack'] }) {
  // One ref serves both the hook and the audio element below, so the hook acts on the very element
  // whose controls the user sees.
  const audio = useRef<HTMLAudioElement>(null);
  usePauseWhileHeld(audio);
  return (
    <div className="glow absolute inset-0 flex flex-col items-center justify-center gap-4 p-5 text-center">
      <span className="accent grid size-16 place-items-center rounded-full">
        <Music aria-hidden size={28} />
      </span>
      <p className="line-clamp-2 font-bold text-white">{track ? `${track.title} - ${track.artist}` : 'Audio Post / Sound Clip'}</p>
      <audio ref={audio} controls preload="none" src={resolveMediaUrl(url)} className="w-full max-w-72" />
    </div>
  );
}
