// The post that the wizard is making. After "Drafts" or "Post", it outlives the wizard until it is published or the page is reloaded.
import { flushSync } from 'react-dom';
import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { releaseLocalMedia } from '#/services/device/localMedia.ts';
import { createStore } from '#/services/lib/index.ts';
import { closeUploadWizard, overlays } from '#/services/state/overlays.ts';
import { publishing } from '#/services/state/publishing.ts';
import type { PostType } from '../publish/payload.ts';
import { forgetUnfinishedPublishes, reportStoppedUpload } from '../publish/publishPost.ts';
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

let owner = currentUserId();

/** Drafts that made room for a post from the camera or for another account, with their items. */
let waiting: { owner: string; kept: Draft; items: WizardMediaItem[] }[] = [];

export function discardDraft(): void {
  // A draft that was set aside continues its upload. With a new id, its post could appear twice.
  if (!waiting.some((entry) => entry.owner === currentUserId())) forgetUnfinishedPublishes();
  draft.reset();
  clearSelection();
  publishing.set({ uploadError: '' });
}

function setDraftAside(): void {
  const { items } = selection.get();
  if (items.length === 0) return;
  waiting.push({ owner, kept: { postType: overlays.get().wizardPostType, ...draft.get(), isKept: true }, items });
  selection.reset();
  discardDraft();
}

/** Closes a hidden wizard whose upload failed. Its post waits like a kept draft. */
export function closeHeldWizard(): void {
  if (!overlays.get().isWizardHeld) return;
  setDraftAside();
  // Immediately, because the wizard would keep its step if it were opened again before the next render.
  flushSync(closeUploadWizard);
}

/** Called when the wizard opens. From the camera it starts empty, and otherwise with the latest kept draft. */
export function enterDraft(isFromCamera: boolean): void {
  if (isFromCamera) setDraftAside();
  else if (selection.get().items.length === 0) {
    const latest = waiting.findLast((entry) => entry.owner === owner);
    if (!latest) return;
    waiting = waiting.filter((entry) => entry !== latest);
    draft.set(latest.kept);
    addItems(latest.items, 'last');
  }
}

/** Called when the wizard closes. */
export function leaveDraft(): void {
  if (!draft.get().isKept || selection.get().items.length === 0) discardDraft();
}

/** A draft belongs to one member, and waits while another account is used. A guest's draft survives signing in. */
onAccountChange(() => {
  const previous = owner;
  if (previous) {
    if (overlays.get().isWizardHeld) reportStoppedUpload();
    setDraftAside();
    closeUploadWizard();
    discardDraft();
  }
  owner = currentUserId();
  if (!previous) for (const entry of waiting) entry.owner ||= owner;
  else if (!owner) {
    const left = waiting.filter((entry) => entry.owner === previous);
    waiting = waiting.filter((entry) => !left.includes(entry));
    releaseLocalMedia(left.flatMap(({ items }) => items.map(({ url }) => url)));
  }
});
