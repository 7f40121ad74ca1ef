/*
 * Connects the journal overlay to the isEditorialOpen flag. The slot hands its child the open
 * state, and both report closing through closeEditorial.
 */
import { JournalOverlay } from '#/client/help/index.ts';
import { OverlaySlot } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeEditorial, overlays } from '#/services/state/overlays.ts';

export function Journal() {
  const isOpen = useStore(overlays, (state) => state.isEditorialOpen);
  return (
    <OverlaySlot open={isOpen} onClose={closeEditorial}>
      {(open) => <JournalOverlay open={open} onClose={closeEditorial} />}
    </OverlaySlot>
  );
}
