/*
 * Shows the draft's creatives in a sheet where the user picks one or adds another by title. The
 * sheet is open exactly while the draft's overlay is 'creatives', and closing it sets the overlay
 * to null. Picking and adding are left to selectCreative and addCreative, which receive the draft.
 */
import { Check } from 'lucide-react';
import type { SubmitEvent } from 'react';
import { Button, Field, MediaThumb, Sheet } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { useAdvertiser } from '../advertiser.ts';
import type { PromoteCreative } from '../creatives.ts';
import { addCreative, type Draft, selectCreative, selectedCreative } from '../draft.ts';

interface CreativeRowProps {
  creative: PromoteCreative;
  isSelected: boolean;
  onSelect(): void;
}

/**
 * Shows one creative as a toggle button. An empty mediaUrl gets a box with the type, such as
 * "reel", in place of the picture, so the text stays aligned between rows. The check mark is
 * hidden from assistive technology because aria-pressed already tells the state.
 */
function CreativeRow({ creative, isSelected, onSelect }: CreativeRowProps) {
  const { title, type, mediaUrl, creatorName, views } = creative;
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      onClick={onSelect}
      className="selectable flex w-full items-center gap-3 rounded-media p-2 pr-4 text-left"
    >
      {mediaUrl ? (
        <MediaThumb src={mediaUrl} className="size-14 shrink-0 rounded-card" />
      ) : (
        <span className="grid size-14 shrink-0 place-items-center rounded-card bg-raised text-2xs font-bold text-soft uppercase">
          {type}
        </span>
      )}
      <span className="min-w-0 flex-1">
        <span className="block truncate font-bold text-white">{title}</span>
        <span className="block truncate text-sm text-muted">
          {creatorName} • {views} views
        </span>
      </span>
      {isSelected && <Check aria-hidden size={20} strokeWidth={3} className="shrink-0 text-amber" />}
    </button>
  );
}

export function CreativePicker({ draft }: { draft: Draft }) {
  // Read during render because a hook cannot be called inside the submit handler, which needs the
  // advertiser for addCreative.
  const advertiser = useAdvertiser();
  // The list marks a row by comparing objects with ===, not by id. The selected creative must
  // therefore be the very object held in creatives; a copy with the same id would leave its row
  // unmarked.
  const { isOpen, creatives, selected, newTitle } = useStore(draft, (state) => ({
    isOpen: state.overlay === 'creatives',
    creatives: state.creatives,
    selected: selectedCreative(state),
    newTitle: state.newTitle,
  }));
  // Runs for Enter and for the Add button. The title is not passed along, since the field has
  // already stored it in the draft as newTitle. Without preventDefault the page would reload.
  const add = (event: SubmitEvent) => {
    event.preventDefault();
    addCreative(draft, advertiser);
  };
  return (
    <Sheet
      open={isOpen}
      onClose={() => draft.set({ overlay: null })}
      title="Select Creative to Promote"
      closeLabel="Close"
      footer={
        <form onSubmit={add} className="flex items-end gap-2">
          <Field
            label="Or promote another post by title"
            placeholder="Enter post or reel caption..."
            autoComplete="off"
            value={newTitle}
            onChange={(text) => draft.set({ newTitle: text })}
            className="min-w-0 flex-1"
          />
          <Button type="submit" variant="accent" className="h-13">
            Add
          </Button>
        </form>
      }
    >
      <ul className="flex flex-col gap-2">
        {creatives.map((creative) => (
          <li key={creative.id}>
            <CreativeRow creative={creative} isSelected={creative === selected} onSelect={() => selectCreative(draft, creative)} />
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
