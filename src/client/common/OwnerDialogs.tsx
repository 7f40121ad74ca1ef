// The dialogs with which an author edits or deletes a post or a reel.
import { Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Button, Dialog, Field, IconDisc, useFormText } from '#/client/kit/index.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { updatePost } from '#/services/state/posts.ts';

/**
 * Limits typing in the field and also disables saving, since `maxLength` does not shorten a longer
 * caption that is already stored. The counter under the field spells the number out, so change
 * both together.
 */
const MAX_CAPTION_LENGTH = 5000;

interface OwnerDialogProps {
  open: boolean;
  onClose(): void;
  post: { id: string; caption: string };
}

interface CaptionDialogProps extends OwnerDialogProps {
  texts: { eyebrow: string; title: string; intro?: string; placeholder: string; note: string; saved: string; failure: string };
  /** Sends the trimmed caption to the server. */
  save(caption: string): Promise<void>;
  dismissible?: boolean | 'back';
}

/**
 * Edits the caption of a post or a reel. The caller supplies the texts and the request, while the
 * dialog handles the draft, the busy state, the shared post state and the toasts. Saving is
 * disabled while the trimmed draft equals the stored caption, so adding only spaces around it does
 * not count as a change.
 */
export function CaptionDialog({ open, onClose, post, texts, save, dismissible }: CaptionDialogProps) {
  const { caption } = post;
  const [text, setText] = useFormText(open, caption);
  const [isSaving, setIsSaving] = useState(false);

  // The order matters: the request comes first, and the local post is updated only after it
  // succeeds. If it fails, `updatePost` and `onClose` are skipped, so the dialog stays open with
  // the draft for another try.
  const saveCaptionEdit = async () => {
    const changed = text.trim();
    setIsSaving(true);
    try {
      await save(changed);
      updatePost(post.id, { caption: changed });
      onClose();
      notify(texts.saved, 'success', { subject: 'caption' });
    } catch (error) {
      notifyFailure(error, texts.failure, { subject: 'caption' });
    }
    // Reached after success and failure alike, because the catch block does not rethrow. The
    // dialog may stay mounted while closed, and its button must not still be busy when it opens
    // again.
    setIsSaving(false);
  };

  return (
    <Dialog
      open={open}
      onClose={onClose}
      dismissible={dismissible}
      title={texts.title}
      titleId={`edit-post-title-${post.id}`}
      eyebrow={<p className="mb-1 text-xs font-bold text-amber">{texts.eyebrow}</p>}
      closeLabel="Close editor"
      actions={
        <>
          <Button onClick={onClose}>Cancel</Button>
          <Button
            variant="accent"
            loading={isSaving}
            disabled={text.trim() === caption || text.length > MAX_CAPTION_LENGTH}
            onClick={saveCaptionEdit}
          >
            {isSaving ? 'Saving...' : 'Save changes'}
          </Button>
        </>
      }
    >
      {texts.intro && <p className="text-sm text-muted">{texts.intro}</p>}
      <Field
        id={`edit-post-caption-${post.id}`}
        label="Caption"
        rows={6}
        maxLength={MAX_CAPTION_LENGTH}
        placeholder={texts.placeholder}
        value={text}
        onChange={setText}
        className="mt-4"
      />
      <p className="mt-2 flex justify-between text-xs text-muted tabular-nums">
        <span>{texts.note}</span>
        <span>{text.length}/5000</span>
      </p>
    </Dialog>
  );
}

interface DeleteDialogProps extends OwnerDialogProps {
  texts: { title: string; keep: string; confirm: string };
  isDeleting?: boolean;
  dismissible?: boolean;
  onConfirm(): void;
  children: ReactNode;
}

/**
 * Holds no state and sends no request. The parent deletes in `onConfirm`, reports progress through
 * `isDeleting` and closes the dialog itself. During the deletion the keep button is disabled, but
 * other ways to close depend on `dismissible`.
 */
export function DeleteDialog({ open, onClose, post, texts, isDeleting, dismissible, onConfirm, children }: DeleteDialogProps) {
  return (
    <Dialog
      open={open}
      onClose={onClose}
      dismissible={dismissible}
      alert
      title={texts.title}
      titleId={`delete-post-title-${post.id}`}
      eyebrow={<IconDisc icon={Trash2} variant="danger" className="mb-4" />}
      actions={
        <>
          <Button disabled={isDeleting} onClick={onClose}>
            {texts.keep}
          </Button>
          <Button variant="danger" loading={isDeleting} onClick={onConfirm}>
            {isDeleting ? 'Deleting...' : texts.confirm}
          </Button>
        </>
      }
    >
      {children}
    </Dialog>
  );
}
