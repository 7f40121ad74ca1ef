/*
 * Explains promoting in three numbered steps, in a dialog that shows while the draft's overlay is
 * 'guide'. The help button in the header opens it by setting that field, and closing sets it to
 * null, so the dialog keeps no open flag of its own.
 */
import { Megaphone } from 'lucide-react';
import { Button, Dialog, IconDisc } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';

/**
 * Pairs of title and text, numbered by their position. The title is also the list key, so it has
 * to be unique.
 */
const STEPS = [
  ['Select your content', 'Choose an existing video or upload one you want to promote.'],
  ['Set your goal, audience, budget and schedule', 'Choose a goal and promotion pack or customize your own'],
  ['Track promotion on mobile', 'Create a promotion and view real-time audience metrics'],
];

export function GuideDialog({ draft }: { draft: Draft }) {
  const isOpen = useStore(draft, ({ overlay }) => overlay === 'guide');
  // Serves the dialog's own closing and the 'Create promotion' button alike: the button only
  // closes the guide and leaves the tab as it is.
  const close = () => draft.set({ overlay: null });
  return (
    <Dialog
      open={isOpen}
      onClose={close}
      title="Welcome to Promote on Kelumi"
      eyebrow={<IconDisc icon={Megaphone} variant="accent" className="mb-4" />}
      closeLabel="Close guide"
      actions={
        <Button variant="accent" onClick={close}>
          Create promotion
        </Button>
      }
    >
      <p>Promote is an advertising tool that helps you improve engagement and increase visibility on your posts.</p>
      <ol className="mt-5 flex flex-col gap-4">
        {STEPS.map(([title, text], index) => (
          <li key={title} className="flex gap-3">
            <span
              aria-hidden
              className="grid size-7 shrink-0 place-items-center rounded-full bg-amber/15 text-sm font-extrabold text-amber"
            >
              {index + 1}
            </span>
            <div>
              <h3 className="font-bold text-white">{title}</h3>
              <p className="text-sm text-muted">{text}</p>
            </div>
          </li>
        ))}
      </ol>
    </Dialog>
  );
}
