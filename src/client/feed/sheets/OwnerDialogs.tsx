import { CaptionDialog, DeleteDialog } from '#/client/common/OwnerDialogs.tsx';
import { notifyFailure } from '#/services/lib/index.ts';
import { deletePost, editCaption } from '#/services/postService.ts';
import type { CardSheetProps } from './types.ts';

const EDIT_TEXTS = {
  eyebrow: 'KELUMI • YOUR POST',
  title: 'Edit post',
  intro: 'Make changes to your caption.',
  placeholder: 'What do you want to say?',
  note: 'Your post stays yours.',
  saved: 'Post edited!',
  failure: 'Could not update this post',
};

const DELETE_TEXTS = { title: 'Delete this post?', keep: 'Cancel', confirm: 'Delete post' };

export function EditPostDialog({ open, onClose, post }: CardSheetProps) {
  return <CaptionDialog open={open} onClose={onClose} post={post} texts={EDIT_TEXTS} save={(caption) => editCaption(post.id, caption)} />;
}

export function DeletePostDialog({ open, onClose, post, onDeleted }: CardSheetProps) {
  const confirmDelete = async () => {
    onClose();
    try {
      await deletePost(post.id);
      onDeleted();
    } catch (error) {
      notifyFailure(error, 'Could not delete this post');
    }
  };
  return (
    <DeleteDialog open={open} onClose={onClose} post={post} texts={DELETE_TEXTS} onConfirm={confirmDelete}>
      It will disappear from your feed and profile. You can undo this for a short time after deleting.
    </DeleteDialog>
  );
}
