import { PenLine, Repeat2 } from 'lucide-react';
import { Button, type Icon, IconDisc, Sheet } from '#/client/kit/index.ts';
import { repostPost } from '#/services/state/engagement/localPosts.ts';
import { LocalPostNote } from '../LocalPostNote.tsx';
import type { CardSheetProps } from './types.ts';

interface OptionProps {
  icon: Icon;
  name: string;
  text: string;
  onChoose(): void;
}

function Option({ icon: IconComponent, name, text, onChoose }: OptionProps) {
  return (
    <button
      type="button"
      onClick={onChoose}
      className="surface flex items-start gap-3.5 p-4 text-left transition duration-150 hover:bg-raised active:scale-[0.98]"
    >
      <IconDisc icon={IconComponent} />
      <span>
        <span className="block font-bold text-white">{name}</span>
        <span className="mt-0.5 block text-sm text-muted">{text}</span>
      </span>
    </button>
  );
}

export function RepostOptionsSheet({ open, onClose, onOpen, post }: CardSheetProps) {
  return (
    <Sheet open={open} onClose={onClose} title="Repost Options">
      <p className="-mt-2 text-sm text-muted">Choose how you want to share this creator's work</p>
      <div className="mt-4 flex flex-col gap-2.5">
        <Option
          icon={Repeat2}
          name="Repost"
          text="Share instantly on your timeline. No earnings for you — original creator keeps 100% of the monetization."
          onChoose={() => {
            onClose();
            repostPost(post);
          }}
        />
        <Option
          icon={PenLine}
          name="Quote"
          text="Add your thoughts/commentary above the post. Creates a brand-new post eligible for monetization and tips."
          onChoose={() => onOpen('quote')}
        />
        <LocalPostNote className="px-1" />
        <Button fullWidth onClick={onClose} className="mt-1">
          Cancel
        </Button>
      </div>
    </Sheet>
  );
}
