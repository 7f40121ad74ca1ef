import { LazyOverlay, useLast } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeEditorial, closeFounderLab, closeUploadWizard, overlays } from '#/services/state/overlays.ts';
import { closeTip, tip } from '#/services/state/tip.ts';
import { NotHereOverlay } from '../lazyScreens.ts';

interface PendingProps {
  open: boolean;
  onClose(): void;
  title: string;
  area: string;
}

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
  const { isWizardOpen, isEditorialOpen, isFounderLabOpen } = useStore(overlays, (state) => state);
  const isTipping = useStore(tip, ({ tipTarget }) => tipTarget !== null);
  return (
    <>
      <Pending open={isFounderLabOpen} onClose={closeFounderLab} title="Support preview" area="The support preview" />
      <Pending open={isEditorialOpen} onClose={closeEditorial} title="Kelumi Editorial" area="The journal" />
      <Pending open={isWizardOpen} onClose={closeUploadWizard} title="Create" area="Posting" />
      <Pending open={isTipping} onClose={closeTip} title="Tip" area="Tipping" />
    </>
  );
}
