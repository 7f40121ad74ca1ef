import { MediaThumb, ProgressBar } from '#/client/kit/index.ts';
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
  const isVideo = window.__kelumiMediaCacheType?.[mediaUrl] === 'video' || isVideoUrl(mediaUrl);
  if (!isVideo) return { src: mediaUrl, kind: 'image' };
  return posterUrl ? { src: posterUrl, kind: 'image' } : { src: mediaUrl, kind: 'video' };
}

/** Shows the progress of a background upload. */
export function UploadCard() {
  const { upload, uploadProgress } = useStore(publishing, (state) => state);
  if (!upload) return null;
  const percent = Math.round(uploadProgress);
  return (
    <div className="mx-4 mb-3 flex items-center gap-3 rounded-media bg-card p-2.5 ring-1 ring-hairline">
      <div className="relative shrink-0">
        <MediaThumb {...thumbOf(upload)} className="size-13 rounded-card" />
        <span className="absolute inset-0 grid place-items-center rounded-card bg-black/55 text-sm font-extrabold text-white tabular-nums">
          {percent}%
        </span>
      </div>
      <div className="min-w-0 flex-1 text-sm">
        <p className="text-soft">Uploading in the background — keep browsing.</p>
        <p className="text-xs font-bold text-muted capitalize">{upload.type}</p>
        <ProgressBar percent={percent} label="Upload" className="mt-1.5" />
      </div>
    </div>
  );
}
