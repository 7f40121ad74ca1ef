// The post that the wizard is making. After "Drafts", it outlives the wizard until the page is reloaded.
import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { createStore } from '#/services/lib/index.ts';
import { closeUploadWizard } from '#/services/state/overlays.ts';
import type { PostType } from '../publish/payload.ts';
import { forgetUnfinishedPublishes } from '../publish/publishPost.ts';
import { NO_DETAILS, type PostDetails } from './details/postDetails.ts';
import { clearSelection, selection } from './selection.ts';

interface Draft {
  /** Until the user chooses one, the type for which the wizard was opened. */
  postType?: PostType;
  details: PostDetails;
  isKept: boolean;
}

export const draft = createStore<Draft>({ details: NO_DETAILS, isKept: false });

export const changeDetails = (change: Partial<PostDetails>): void => draft.set(({ details }) => ({ details: { ...details, ...change } }));

export function discardDraft(): void {
  draft.reset();
  clearSelection();
  forgetUnfinishedPublishes();
}

/** Called when the wizard closes. */
export function leaveDraft(): void {
  if (!draft.get().isKept || selection.get().items.length === 0) discardDraft();
}

let owner = currentUserId();
/** A draft belongs to one member. A guest's draft survives signing in. */
onAccountChange(() => {
  if (owner) {
    closeUploadWizard();
    discardDraft();
  }
  owner = currentUserId();
});
