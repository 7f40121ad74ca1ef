import type { ComponentProps } from 'react';
import { cx, LazyBoundary } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { publishing } from '#/services/state/publishing.ts';
import { UploadProgress } from '../lazyScreens.ts';

const Progress = (props: ComponentProps<typeof UploadProgress>) => (
  <LazyBoundary errorFallback={() => null}>
    <UploadProgress {...props} />
  </LazyBoundary>
);

/** Shows the progress of a background upload at the top of Home. */
export function UploadCard() {
  const upload = useStore(publishing, (state) => state.upload);
  const text = 'Uploading in the background — keep browsing.';
  return upload && <Progress key={upload.id} upload={upload} text={text} note={upload.type} className="mx-4 mb-3 bg-card" />;
}

/** Floats over the Reels tab, below its categories and a toast, while a reel uploads. */
export function ReelUploadCard() {
  const upload = useStore(publishing, (state) => state.upload);
  if (upload?.type !== 'reels') return null;
  const position = 'pointer-events-none fixed inset-x-4 top-[calc(env(safe-area-inset-top)+9rem)] z-25 mx-auto max-w-112';
  return <Progress key={upload.id} upload={upload} text="Uploading vertical reel..." className={cx('bg-card', position)} />;
}
