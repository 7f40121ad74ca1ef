/*
 * Shows a lazily loaded placeholder when the store opens the editorial. Pending serves as the
 * generic wrapper, and PendingOverlays binds it to one store flag, its close action and its texts.
 */
import { LazyOverlay, useLast } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeEditorial, overlays } from '#/services/state/overlays.ts';
import { NotHereOverlay } from '../lazyScreens.ts';

interface PendingProps {
  open: boolean;
  onClose(): void;
  title: string;
  area: string;
}

/**
 * The placeholder gets open as true only once its module has loaded.
 */
function Pending(props: PendingProps) {
  if (!useLast(props.open)) return null;
  return (
    <LazyOverlay isOpen={props.open} onCancel={props.onClose}>
      {(isLoaded) => <NotHereOverlay {...props} open={isLoaded && props.open} />}
    </LazyOverlay>
  );
}

/** Placeholders for overlays whose areas are not built yet. */
export function PendingOverlays() {
  const isEditorialOpen = useStore(overlays, (state) => state.isEditorialOpen);
  return <Pending open={isEditorialOpen} onClose={closeEditorial} title="Kelumi Editorial" area="The journal" />;
}
