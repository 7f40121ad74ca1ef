// The post that the wizard is making. After "Drafts", it outlives the wizard until the page is reloaded.
import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { releaseLocalMedia } from '#/services/device/localMedia.ts';
import { createStore, notify } from '#/services/lib/index.ts';
import { closeUploadWizard, overlays } from '#/services/state/overlays.ts';
import type { PostType } from '../publish/payload.ts';
import { forgetUnfinishedPublishes } from '../publish/publishPost.ts';
import { NO_DETAILS, type PostDetails } from './details/postDetails.ts';
import { addItems, clearSelection, selection, type WizardMediaItem } from './selection.ts';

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

/** Kept drafts that made room for a post from the camera, with their items. */
const waiting: { kept: Draft; items: WizardMediaItem[] }[] = [];

/** Called when the wizard opens. From the camera it starts empty, and otherwise with the latest kept draft. */
export function enterDraft(isFromCamera: boolean): void {
  const { items } = selection.get();
  if (isFromCamera && items.length > 0) {
    waiting.push({ kept: draft.get(), items });
    selection.reset();
    discardDraft();
  } else if (!isFromCamera && items.length === 0) {
    const latest = waiting.pop();
    if (!latest) return;
    draft.set(latest.kept);
    addItems(latest.items, 'last');
  }
}

/** Called when the wizard closes. */
export function leaveDraft(): void {
  if (!draft.get().isKept || selection.get().items.length === 0) discardDraft();
}

let owner = currentUserId();
/** A draft belongs to one member. A guest's draft survives signing in. */
onAccountChange(() => {
  if (owner) {
    if (overlays.get().isWizardHeld) notify('The upload was stopped because the account changed.', 'error');
    closeUploadWizard();
    discardDraft();
    for (const { items } of waiting.splice(0)) releaseLocalMedia(items.map(({ url }) => url));
  }
  owner = currentUserId();
});
