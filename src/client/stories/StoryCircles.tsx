import { Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Avatar, LazyOverlay, onDemand } from '#/client/kit/index.ts';
import { setViewingStories } from '#/services/state/navigation.ts';
import { openUploadWizard } from '#/services/state/overlays.ts';
import { groupStories, type StatusStory } from './storyGroups.ts';

const StoryViewer = onDemand(() => import('./StoryViewer.tsx'));

function Entry({ label, onClick, children }: { label: string; onClick(): void; children: ReactNode }) {
  return (
    <button type="button" onClick={onClick} className="group grid w-16 shrink-0 justify-items-center gap-1.5 text-xs text-soft">
      <span className="flex transition-transform duration-150 group-active:scale-94">{children}</span>
      <span className="w-full truncate text-center">{label}</span>
    </button>
  );
}

/** The row of creators who have stories, after a "Create" entry. */
export default function StoryCircles({ stories }: { stories: StatusStory[] }) {
  const groups = groupStories(stories);
  const [opened, setOpened] = useState<number | null>(null);
  // Kept here so that they survive closing the viewer.
  const [isMuted, setMuted] = useState(false);
  const [reply, setReply] = useState('');

  const show = (group: number | null) => {
    setOpened(group);
    setViewingStories(group !== null);
  };
  return (
    <div className="scroll-row gap-2.5 px-3.5 pt-1 pb-3">
      <Entry label="Create" onClick={() => openUploadWizard()}>
        <span className="grid size-15 place-items-center rounded-full border border-dashed border-white/25 bg-panel text-amber">
          <Plus aria-hidden size={22} />
        </span>
      </Entry>
      {groups.map((group, index) => (
        <Entry key={group.key} label={group.creatorName} onClick={() => show(index)}>
          <Avatar src={group.creatorAvatar} person={group.creatorName} size={60} ring />
        </Entry>
      ))}
      {opened !== null && (
        <LazyOverlay onCancel={() => show(null)}>
          <StoryViewer
            groups={groups}
            firstGroup={opened}
            onClose={() => show(null)}
            isMuted={isMuted}
            setMuted={setMuted}
            reply={reply}
            setReply={setReply}
          />
        </LazyOverlay>
      )}
    </div>
  );
}
