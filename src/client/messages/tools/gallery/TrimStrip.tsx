/*
 * Shows a strip of eight stills from a video, with its length and size underneath. The duration
 * has to be known first; the effect then captures the stills one after another and stores the
 * growing list, so the strip fills from left to right. Each still is a blob that becomes an object
 * URL for a background image. Pressing the strip or the mute button calls `notAvailable`.
 */
import { Volume2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { captureFrame, IconButton, useObjectUrl } from '#/client/kit/index.ts';
import { formatDuration, notAvailable } from '#/services/lib/index.ts';
import { useMediaDuration } from '../useMediaDuration.ts';

const FRAMES = [0, 1, 2, 3, 4, 5, 6, 7];

/** A video is always sent whole and with its sound, so the window spans all of it and the controls say so. */
export function TrimStrip({ url, file }: { url: string; file: Blob }) {
  const duration = useMediaDuration(url);
  const [frames, setFrames] = useState<(Blob | undefined)[]>([]);
  useEffect(() => {
    if (!duration) return;
    const controller = new AbortController();
    // One at a time, because phones have only a few video decoders.
    const captureNext = async (done: (Blob | undefined)[]) => {
      // The count of finished frames gives the next time: a 16 second video is captured at 0, 2, 4
      // and so on up to 14 seconds.
      const frame = await captureFrame(url, { at: (duration / FRAMES.length) * done.length, exact: true, maxSide: 120 });
      // The signal is not passed to `captureFrame`, so a capture under way runs on after cleanup.
      // This check drops its result and ends the chain, which keeps frames of an old URL out of
      // the new strip.
      if (controller.signal.aborted) return;
      // An undefined frame takes a place in the list too, so the later pictures stay at their own
      // index.
      setFrames([...done, frame]);
      if (done.length + 1 < FRAMES.length) captureNext([...done, frame]);
    };
    captureNext([]);
    return () => controller.abort();
  }, [url, duration]);

  return (
    <div className="flex flex-col gap-1 px-3">
      <button
        type="button"
        aria-label="Trim video"
        onClick={() => notAvailable()}
        className="flex h-12 items-center rounded-tail bg-amber py-0.5"
      >
        <Handle />
        {FRAMES.map((index) => (
          <Frame key={index} picture={frames[index]} />
        ))}
        <Handle />
      </button>
      <div className="flex items-center gap-1">
        <IconButton label="Mute" icon={Volume2} iconSize={20} onClick={() => notAvailable()} />
        <span className="rounded-full bg-card px-3 py-1.5 text-xs font-bold text-white tabular-nums">
          {formatDuration(Math.round(duration ?? 0))} • {Math.max(0.1, file.size / 1024 / 1024).toFixed(1)} MB
        </span>
      </div>
    </div>
  );
}

const Handle = () => <span className="mx-1.5 h-4 w-0.5 shrink-0 rounded-full bg-ink" />;

function Frame({ picture }: { picture: Blob | undefined }) {
  const url = useObjectUrl(picture);
  return <span className="h-full flex-1 bg-raised bg-cover bg-center" style={{ backgroundImage: url && `url(${url})` }} />;
}
