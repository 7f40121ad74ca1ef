import { JournalOverlay } from '#/client/help/index.ts';
import { LazyOverlay, useLast } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeEditorial, overlays } from '#/services/state/overlays.ts';

export function Journal() {
  const isOpen = useStore(overlays, (state) => state.isEditorialOpen);
  if (!useLast(isOpen)) return null;
  return (
    <LazyOverlay isOpen={isOpen} onCancel={closeEditorial}>
      {(isLoaded) => <JournalOverlay open={isLoaded && isOpen} onClose={closeEditorial} />}
    </LazyOverlay>
  );
}
