import { useEffect, useState } from 'react';
import { Button, Dialog, FullScreen, useBackGesture } from '#/client/kit/index.ts';
import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { useAuthState } from '#/services/auth/authState.ts';
import { useStore } from '#/services/lib/index.ts';
import { closeUploadWizard, overlays } from '#/services/state/overlays.ts';
import { publishing } from '#/services/state/publishing.ts';
import type { PostType } from '../publish/payload.ts';
import { forgetUnfinishedPublishes } from '../publish/publishPost.ts';
import { NO_DETAILS } from './details/postDetails.ts';
import { UploadDetailsStep } from './details/UploadDetailsStep.tsx';
import { UploadEditorStep } from './editor/UploadEditorStep.tsx';
import { UploadMediaStep } from './media/UploadMediaStep.tsx';
import { WizardCamera } from './media/WizardCamera.tsx';
import { clearSelection, selection } from './selection.ts';

const PREVIOUS_STEP = { camera: 'media', editor: 'media', details: 'editor' } as const;
const STEPS_BACK = { media: 0, camera: 1, editor: 1, details: 2 };

/** A draft belongs to one member. A guest's draft survives signing in. */
function closeWhenMemberLeaves(): () => void {
  let owner = currentUserId();
  return onAccountChange(() => {
    if (owner) closeUploadWizard();
    owner = currentUserId();
  });
}

/** The draft and its upload live only in this page, which the app itself reloads when a chunk fails to load. */
function confirmBeforeUnload(): () => void {
  const confirm = (event: Event) => selection.get().items.length > 0 && event.preventDefault();
  window.addEventListener('beforeunload', confirm);
  return () => window.removeEventListener('beforeunload', confirm);
}

function discardDraft(): void {
  clearSelection();
  forgetUnfinishedPublishes();
}

/**
 * Mount it while the wizard is open. It hides during an upload and keeps the whole draft, in case the upload fails. If that was
 * because the session had ended, it returns after the sign-in.
 */
export default function UploadWizard() {
  const isUploading = useStore(publishing, ({ upload }) => upload !== null);
  const isHidden = useAuthState().endedHandle !== '' || isUploading;
  const [step, setStep] = useState<'media' | keyof typeof PREVIOUS_STEP>('media');
  const [postType, setPostType] = useState<PostType>(() => overlays.get().wizardPostType);
  const [details, setDetails] = useState(NO_DETAILS);
  const [isLeaving, setLeaving] = useState(false);
  useEffect(() => closeWhenMemberLeaves(), []);
  useEffect(() => confirmBeforeUnload(), []);
  useEffect(() => discardDraft, []);

  const goBack = () => (step === 'media' ? closeUploadWizard() : setStep(PREVIOUS_STEP[step]));
  useBackGesture(!isHidden && STEPS_BACK[step], goBack);
  const keep = () => setLeaving(false);
  return (
    <FullScreen
      open={!isHidden}
      // Only Back and Escape: one press too many must not cost the draft.
      onClose={() => (step === 'media' && selection.get().items.length > 0 ? setLeaving(true) : goBack())}
      title="Create"
      bare
      className="self-center overflow-hidden sm:h-[90dvh] sm:rounded-sheet sm:bg-ground"
    >
      {step === 'media' && (
        <UploadMediaStep
          postType={postType}
          onChangePostType={setPostType}
          onOpenCamera={() => setStep('camera')}
          onNext={() => setStep('editor')}
        />
      )}
      {step === 'camera' && <WizardCamera onClose={goBack} />}
      {step === 'editor' && <UploadEditorStep onBack={goBack} onNext={() => setStep('details')} />}
      {step === 'details' && (
        <UploadDetailsStep
          postType={postType}
          details={details}
          onChange={(change) => setDetails({ ...details, ...change })}
          onBack={goBack}
        />
      )}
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
