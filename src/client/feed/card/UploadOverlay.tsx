import { Button, ProgressBar } from '#/client/kit/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { failUpload, retryUpload } from '#/services/state/engagement/uploadProgress.ts';
import { removePost } from '#/services/state/homeFeed.ts';

const STAGES: [number, string][] = [
  [35, 'Uploading...'],
  [70, 'Processing...'],
  [95, 'Almost Done...'],
];

const uploadStage = (progress: number): string => STAGES.find(([end]) => progress < end)?.[1] ?? 'Upload Complete';

const RADIUS = 26;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

/** Covers the media of a post that is uploading or failed to upload. */
export default function UploadOverlay({ post }: { post: FeedPost }) {
  const progress = post.uploadProgress ?? 0;
  const cover = 'absolute inset-0 z-20 flex flex-col items-center justify-center gap-2 p-4 text-center text-sm text-soft backdrop-blur-md';
  if (post.uploadStatus === 'failed') {
    return (
      <div role="alert" className={`${cover} rounded-media bg-black/85 ring-2 ring-red/60 ring-inset`}>
        <span aria-hidden className="grid size-11 place-items-center rounded-full bg-red/18 text-xl font-extrabold text-red-soft">
          !
        </span>
        <p className="text-base font-extrabold text-white">Upload Failed</p>
        <p>A connection dropout prevented post storage propagation.</p>
        <div className="mt-2 flex flex-wrap justify-center gap-2">
          <Button size="small" variant="accent" onClick={() => retryUpload(post.id)}>
            Retry Upload
          </Button>
          <Button size="small" onClick={() => removePost(post.id)}>
            Remove Draft
          </Button>
        </div>
      </div>
    );
  }
  return (
    <div role="status" className={`${cover} bg-black/70`}>
      <div className="relative grid size-16 place-items-center">
        <svg viewBox="0 0 64 64" aria-hidden className="absolute inset-0 animate-spin text-amber [animation-duration:2.4s]">
          <circle cx="32" cy="32" r={RADIUS} fill="none" stroke="currentColor" strokeOpacity="0.2" strokeWidth="4" />
          <circle
            cx="32"
            cy="32"
            r={RADIUS}
            fill="none"
            stroke="currentColor"
            strokeWidth="4"
            strokeLinecap="round"
            strokeDasharray={`${CIRCUMFERENCE / 4} ${CIRCUMFERENCE}`}
          />
        </svg>
        <span className="font-extrabold text-white tabular-nums">{Math.round(progress)}%</span>
      </div>
      <p className="text-base font-extrabold text-white">{uploadStage(progress)}</p>
      <p>Keep Kelumi open to finish posting</p>
      <ProgressBar percent={progress} label="Upload progress" className="mt-1 w-40 max-w-full" />
      {import.meta.env.DEV && (
        <button type="button" onClick={() => failUpload(post.id)} className="touch-target mt-1 text-xs text-muted">
          [ Simulate Fail ]
        </button>
      )}
    </div>
  );
}
