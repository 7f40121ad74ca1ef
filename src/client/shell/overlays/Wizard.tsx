/*
 * Mounts the upload wizard only while its store flag is set, so closing it discards the state its
 * components hold.
 */
import { UploadWizard } from '#/client/creation/index.ts';
import { LazyOverlay } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeUploadWizard, overlays } from '#/services/state/overlays.ts';

export function Wizard() {
  const isOpen = useStore(overlays, (state) => state.isWizardOpen);
  if (!isOpen) return null;
  return (
    <LazyOverlay onCancel={closeUploadWizard}>
      <UploadWizard />
    </LazyOverlay>
  );
}
