import { Plus } from 'lucide-react';
import { LazyBoundary, onDemand } from '#/client/kit/index.ts';
import { openUploadWizard } from '#/services/state/overlays.ts';
import type { StatusStory } from './storyGroups.ts';

const StoryCircles = onDemand(() => import('./StoryCircles.tsx'));

/** The row while nobody has a story. */
function CompactRow() {
  return (
    <button
      type="button"
      onClick={() => openUploadWizard()}
      className="touch-target mx-4 flex h-9 items-center gap-2 rounded-full bg-card pr-4 pl-1 text-sm font-bold text-white ring-1 ring-hairline transition ring-inset hover:bg-raised active:scale-95"
    >
      <span className="accent grid size-7 place-items-center rounded-full">
        <Plus aria-hidden size={17} strokeWidth={2.5} />
      </span>
      Create
    </button>
  );
}

export function StatusStoriesBar({ stories = [] }: { stories?: StatusStory[] }) {
  if (stories.length === 0) return <CompactRow />;
  return (
    <LazyBoundary fallback={<CompactRow />} errorFallback={() => <CompactRow />}>
      <StoryCircles stories={stories} />
    </LazyBoundary>
  );
}
