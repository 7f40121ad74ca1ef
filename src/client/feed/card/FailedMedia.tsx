import { ImageOff, VideoOff } from 'lucide-react';

/** Covers a picture or video that failed to load. Taps pass through it. */
export function FailedMedia({ kind }: { kind: 'picture' | 'video' }) {
  const KindIcon = kind === 'video' ? VideoOff : ImageOff;
  return (
    <span className="pointer-events-none absolute inset-0 grid place-content-center justify-items-center gap-3 bg-card p-4 text-center text-sm font-semibold text-muted">
      <KindIcon aria-hidden size={32} strokeWidth={1.5} />
      This {kind} could not be loaded.
    </span>
  );
}
