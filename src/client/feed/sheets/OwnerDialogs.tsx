import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Button, Dialog, Field } from '#/client/kit/index.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import { deletePost, editCaption } from '#/services/postService.ts';
import { updatePost } from '#/services/state/posts.ts';
import type { CardSheetProps } from './types.ts';

const MAX_CAPTION_LENGTH = 5000;

export function EditPostDialog({ open, onClose, post }: CardSheetProps) {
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
      await editCaption(post.id, changed);
      updatePost(post.id, { caption: changed });
      onClose();
      notify('Post edited!', 'success');
    } catch (error) {
      notify(failureText(error, 'Could not update this post'), 'error');
    }
    setIsSaving(false);
  };

  return (
    <Dialog
      open={open}
      onClose={onClose}
      title="Edit post"
      titleId={`edit-post-title-${post.id}`}
      eyebrow={<p className="mb-1 text-xs font-bold text-amber">KELUMI • YOUR POST</p>}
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
            Save changes
          </Button>
        </>
      }
    >
      <p className="text-sm text-muted">Make changes to your caption.</p>
      <Field
        id={`edit-post-caption-${post.id}`}
        label="Caption"
        rows={6}
        maxLength={MAX_CAPTION_LENGTH}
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

export function DeletePostDialog({ open, onClose, post, onDeleted }: CardSheetProps) {
  const confirmDelete = async () => {
    onClose();
    try {
      await deletePost(post.id);
      onDeleted();
    } catch (error) {
      notify(failureText(error, 'Could not delete this post'), 'error');
    }
  };
  return (
    <Dialog
      open={open}
      onClose={onClose}
      alert
      title="Delete this post?"
      titleId={`delete-post-title-${post.id}`}
      eyebrow={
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
