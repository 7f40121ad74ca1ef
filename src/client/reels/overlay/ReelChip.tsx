import type { ReactNode } from 'react';
import type { Icon } from '#/client/kit/index.ts';

interface ReelChipProps {
  icon: Icon;
  title: string;
  onClick(): void;
  children: ReactNode;
}

/** A small pill on top of a reel. It has no backdrop blur, which would be recomputed for every frame of the video. */
export function ReelChip({ icon: IconComponent, title, onClick, children }: ReelChipProps) {
  return (
    <button
      type="button"
      title={title}
      onClick={onClick}
      className="touch-target flex h-8 max-w-full items-center gap-1.5 rounded-full bg-black/55 px-3 text-xs font-semibold whitespace-nowrap ring-1 ring-white/10 transition-transform duration-150 ring-inset active:scale-95"
    >
      <IconComponent aria-hidden size={14} className="shrink-0 text-amber" />
      {children}
    </button>
  );
}
