import { useState } from 'react';
import { cx, MediaThumb, ProgressBar } from '#/client/kit/index.ts';
import { isVideoUrl, useStore } from '#/services/lib/index.ts';
import { publishing, type UploadCard as Upload } from '#/services/state/publishing.ts';

declare global {
  interface Window {
    /** Media type by object URL, set by the upload wizard. */
    __kelumiMediaCacheType?: Record<string, string>;
  }
}

/** Prefers a video's poster, since the percentage covers the thumbnail anyway. */
function thumbOf({ mediaUrl, posterUrl }: Upload): { src: string; kind: 'image' | 'video' } {
  const pickedType = window.__kelumiMediaCacheType?.[mediaUrl];
  const isVideo = pickedType ? pickedType === 'video' : isVideoUrl(mediaUrl);
  if (!isVideo) return { src: mediaUrl, kind: 'image' };
  return posterUrl ? { src: posterUrl, kind: 'image' } : { src: mediaUrl, kind: 'video' };
}

interface UploadProgressProps {
  upload: Upload;
  text: string;
  note?: string;
  className: string;
}

export default function UploadProgress({ upload, text, note, className }: UploadProgressProps) {
  const percent = useStore(publishing, ({ uploadProgress }) => Math.round(uploadProgress));
  // Read once: the wizard's record of the media is released a moment before the card goes.
  const [thumb] = useState(() => thumbOf(upload));
  return (
    <div className={cx('flex items-center gap-3 rounded-media p-2.5 pr-4 ring-1 ring-hairline', className)}>
      <div className="relative shrink-0">
        <MediaThumb {...thumb} className="size-13 rounded-card" />
        <span className="absolute inset-0 grid place-items-center rounded-card bg-black/55 text-sm font-extrabold text-white tabular-nums">
          {percent}%
        </span>
      </div>
      <div className="min-w-0 flex-1 text-sm">
        <p className="text-soft">{text}</p>
        {note && <p className="text-xs font-bold text-muted capitalize">{note}</p>}
        <ProgressBar percent={percent} label="Upload" className="mt-1.5" />
      </div>
    </div>
  );
}
