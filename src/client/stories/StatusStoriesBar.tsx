import { Plus } from 'lucide-react';
import { type ReactNode, Suspense, useState } from 'react';
import { Avatar, onDemand } from '#/client/kit/index.ts';
import type { notify } from '#/services/lib/index.ts';
import type { CreatorProfile } from '#/services/records.ts';
import { groupStories, type StatusStory } from './storyGroups.ts';

export type { StatusStory } from './storyGroups.ts';

const StoryViewer = onDemand(() => import('./StoryViewer.tsx'));

export interface StatusStoriesBarProps {
  stories?: StatusStory[];
  onAddToast: typeof notify;
  onCreateClick(): void;
  /** True when a story opens over the whole screen, false when the last one closes. */
  onViewingChange?(isViewing: boolean): void;
  onTipClick?(creator: CreatorProfile): void;
}

function Entry({ label, onPress, children }: { label: string; onPress(): void; children: ReactNode }) {
  return (
    <button type="button" onClick={onPress} className="group grid w-16 shrink-0 justify-items-center gap-1.5 text-xs text-soft">
      <span className="flex transition-transform duration-150 group-active:scale-94">{children}</span>
      <span className="w-full truncate text-center">{label}</span>
    </button>
  );
}

/** A row of people with something new, and the way to add something oneself. */
export function StatusStoriesBar({ stories = [], onAddToast, onCreateClick, onViewingChange, onTipClick }: StatusStoriesBarProps) {
  const groups = groupStories(stories);
  const [opened, setOpened] = useState<number | null>(null);
  // These two outlive a closing.
  const [isMuted, setMuted] = useState(false);
  const [reply, setReply] = useState('');

  const show = (group: number | null) => {
    setOpened(group);
    onViewingChange?.(group !== null);
  };
  return (
    <div className="scroll-row gap-2.5 px-3.5 pt-1 pb-3">
      <Entry label="Create" onPress={onCreateClick}>
        <span className="grid size-15 place-items-center rounded-full border border-dashed border-white/25 bg-panel text-amber">
          <Plus aria-hidden size={22} />
        </span>
      </Entry>
      {groups.map((group, index) => (
        <Entry key={group.key} label={group.creatorName} onPress={() => show(index)}>
          <Avatar src={group.creatorAvatar} size={60} ring />
        </Entry>
      ))}
      {opened !== null && (
        <Suspense>
          <StoryViewer
            groups={groups}
            firstGroup={opened}
            onClose={() => show(null)}
            {...{ isMuted, setMuted, reply, setReply, onAddToast, onTipClick }}
          />
        </Suspense>
      )}
    </div>
  );
}
