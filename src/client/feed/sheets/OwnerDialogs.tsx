import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Button, Dialog, Field } from '#/client/kit/index.ts';
import { apiClient } from '#/services/api/apiClient.ts';
import { postPath } from '#/services/api/postPath.ts';
import { readData } from '#/services/api/readData.ts';
import { failureText } from '#/services/lib/index.ts';
import { patchPost } from '#/services/state/homeFeed.ts';
import type { CardSheetProps } from './CardSheets.tsx';

const LONGEST_CAPTION = 5000;

/** The owner changes the caption. */
export function EditPostDialog({ open, onClose, post, onCaption, onAddToast }: CardSheetProps) {
  const { caption } = post;
  const [text, setText] = useState(caption);
  const [isSaving, setIsSaving] = useState(false);
  const [wasOpen, setWasOpen] = useState(open);
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) setText(caption);
  }

  const saveCaptionEdit = async () => {
    const changed = text.trim();
    setIsSaving(true);
    try {
      readData(await apiClient.patch(postPath(post.id), { caption: changed }), 'Could not update this post.');
      onCaption(changed);
      // The card begins anew with what the list holds.
      patchPost(post.id, { caption: changed });
      onClose();
      onAddToast('Post edited!', 'success');
    } catch (error) {
      onAddToast(failureText(error, 'Could not update this post'), 'error');
    }
    setIsSaving(false);
  };

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="Edit post"
      titleId={`edit-post-title-${post.id}`}
      above={<p className="mb-1 text-xs font-bold text-amber">KELUMI • YOUR POST</p>}
      closeLabel="Close editor"
      actions={
        <>
          <Button onClick={onClose}>Cancel</Button>
          <Button
            variant="accent"
            busy={isSaving}
            disabled={text.trim() === caption || text.length > LONGEST_CAPTION}
            onClick={saveCaptionEdit}
          >
            Save changes
          </Button>
        </>
      }
    >
      <p className="text-sm text-muted">Make changes to your caption.</p>
      <Field
        id={`edit-post-caption-${post.id}`}
        label="Caption"
        lines={6}
        maxLength={LONGEST_CAPTION}
        placeholder="What do you want to say?"
        value={text}
        onChange={setText}
        className="mt-4"
      />
      <p className="mt-2 flex justify-between text-xs text-muted tabular-nums">
        <span>Your post stays yours.</span>
        <span>{text.length}/5000</span>
      </p>
    </Dialog>
  );
}

/** The owner takes the post down. */
export function DeletePostDialog({ open, onClose, post, onDeleted, onAddToast }: CardSheetProps) {
  const confirmDelete = async () => {
    onClose();
    try {
      readData(await apiClient.delete(postPath(post.id)), 'Could not delete this post.');
      onDeleted();
    } catch (error) {
      onAddToast(failureText(error, 'Could not delete this post'), 'error');
    }
  };
  return (
    <Dialog
      open={open}
      onClose={onClose}
      alert
      title="Delete this post?"
      titleId={`delete-post-title-${post.id}`}
      above={
        <span className="mb-4 grid size-12 place-items-center rounded-card bg-red/16 text-red-soft">
          <Trash2 aria-hidden size={22} />
        </span>
      }
      actions={
        <>
          <Button onClick={onClose}>Cancel</Button>
          <Button variant="danger" onClick={confirmDelete}>
            Delete post
          </Button>
        </>
      }
    >
      It will disappear from your feed and profile. You can undo this for a short time after deleting.
    </Dialog>
  );
}
