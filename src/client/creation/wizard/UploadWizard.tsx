import { useEffect, useState } from 'react';
import { Button, Dialog, FullScreen, useBackGesture, useTopStack } from '#/client/kit/index.ts';
import { needsSignIn, useAuthState } from '#/services/auth/authState.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeUploadWizard, overlays } from '#/services/state/overlays.ts';
import { publishing } from '#/services/state/publishing.ts';
import { UploadDetailsStep } from './details/UploadDetailsStep.tsx';
import { draft, enterDraft, leaveDraft } from './draft.ts';
import { UploadEditorStep } from './editor/UploadEditorStep.tsx';
import { UploadMediaStep } from './media/UploadMediaStep.tsx';
import { WizardCamera } from './media/WizardCamera.tsx';
import { selection } from './selection.ts';

const PREVIOUS_STEP = { camera: 'media', editor: 'media', details: 'editor' } as const;
const STEPS_BACK = { media: 0, camera: 1, editor: 1, details: 2 };

/** The room above the card that the wizard is on a wide screen. */
const marginTop = (): number => (matchMedia('(min-width: 40rem)').matches ? 0.05 * window.innerHeight : 0);

/** The draft and its upload live only in this page, which the app itself reloads when a chunk fails to load. */
function confirmBeforeUnload(): () => void {
  const confirm = (event: Event) => selection.get().items.length > 0 && event.preventDefault();
  window.addEventListener('beforeunload', confirm);
  return () => window.removeEventListener('beforeunload', confirm);
}

/**
 * Mount it while the wizard is open. It hides during an upload and keeps the whole draft, in case the upload fails. If that was
 * because the session had ended, it returns after the sign-in.
 */
export default function UploadWizard() {
  const isUploading = useStore(publishing, ({ upload }) => upload !== null);
  const isHeld = useStore(overlays, (state) => state.isWizardHeld);
  const isHidden = needsSignIn(useAuthState()) || isUploading || isHeld;
  const [step, setStep] = useState<'media' | keyof typeof PREVIOUS_STEP>('media');
  const [requestedType] = useState(() => overlays.get().wizardPostType);
  const { postType = requestedType, isKept } = useStore(draft, (state) => state);
  const [isLeaving, setLeaving] = useState(false);
  const [margin] = useState(marginTop);
  useTopStack(margin, margin > 0 && !isHidden);
  useEffect(() => confirmBeforeUnload(), []);
  useEffect(() => {
    // Only the camera asks for a reel.
    enterDraft(overlays.get().wizardPostType === 'reels');
    return leaveDraft;
  }, []);

  const goBack = () => (step === 'media' ? closeUploadWizard() : setStep(PREVIOUS_STEP[step]));
  useBackGesture(!isHidden && STEPS_BACK[step], goBack);
  const keep = () => setLeaving(false);
  return (
    <FullScreen
      open={!isHidden}
      // Only Back and Escape: one press too many must not cost the draft.
      onClose={() => (step === 'media' && !isKept && selection.get().items.length > 0 ? setLeaving(true) : goBack())}
      title="Create"
      bare
      className="self-center overflow-hidden sm:h-[90dvh] sm:rounded-sheet sm:bg-ground"
    >
      {step === 'media' && (
        <UploadMediaStep
          postType={postType}
          onChangePostType={(chosen) => draft.set({ postType: chosen })}
          onOpenCamera={() => setStep('camera')}
          onNext={() => setStep('editor')}
        />
      )}
      {step === 'camera' && <WizardCamera onClose={goBack} />}
      {step === 'editor' && <UploadEditorStep onBack={goBack} onNext={() => setStep('details')} />}
      {step === 'details' && <UploadDetailsStep postType={postType} onBack={goBack} />}
      <Dialog
        alert
        open={isLeaving}
        onClose={keep}
        title="Discard this post?"
        actions={
          <>
            <Button onClick={keep}>Keep editing</Button>
            <Button variant="danger" onClick={closeUploadWizard}>
              Discard
            </Button>
          </>
        }
      >
        Your photos, videos and text are not saved.
      </Dialog>
    </FullScreen>
  );
}
