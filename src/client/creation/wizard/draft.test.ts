// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { setIdentity } from '#/services/accountScope.ts';
import { holdUploadWizard, openUploadWizard, overlays } from '#/services/state/overlays.ts';
import { changeDetails, closeHeldWizard, discardDraft, draft, enterDraft, leaveDraft } from './draft.ts';
import { addItems, clearSelection, NO_EDITS, selection } from './selection.ts';

const signIn = (userId: string | null) => setIdentity(userId, userId);
const contents = () => [draft.get().details.caption, ...selection.get().items.map(({ url }) => url)];

beforeEach(() => {
  signIn(null);
  discardDraft();
  addItems([{ ...NO_EDITS, url: 'photo', type: 'image' }], 'last');
  changeDetails({ caption: 'Market day' });
});

test('a draft outlives the wizard only after "Drafts", with its later changes', () => {
  draft.set({ isKept: true });
  changeDetails({ caption: 'Market day in Yaba' });
  leaveDraft();
  expect(contents()).toEqual(['Market day in Yaba', 'photo']);
  clearSelection();
  leaveDraft();
  expect(contents()).toEqual(['']);
  addItems([{ ...NO_EDITS, url: 'other', type: 'image' }], 'last');
  leaveDraft();
  expect(contents()).toEqual(['']);
});

test("a guest's draft survives signing in, and a member's draft waits unseen while another account is used", () => {
  draft.set({ isKept: true });
  signIn('ada');
  expect(contents()).toEqual(['Market day', 'photo']);
  signIn('obi');
  enterDraft(false);
  expect(contents()).toEqual(['']);
  signIn('ada');
  enterDraft(false);
  expect(contents()).toEqual(['Market day', 'photo']);
  for (const id of ['obi', null, 'ada']) signIn(id);
  enterDraft(false);
  expect(contents()).toEqual(['Market day', 'photo']);
  for (const id of [null, 'ada']) signIn(id);
  enterDraft(false);
  expect(contents()).toEqual(['']);
});

test('a post from the camera starts empty, and the kept draft comes back after it', () => {
  draft.set({ isKept: true });
  leaveDraft();
  enterDraft(true);
  expect(contents()).toEqual(['']);
  addItems([{ ...NO_EDITS, url: 'reel', type: 'video' }], 'last');
  leaveDraft();
  for (const id of ['ada', 'obi']) signIn(id);
  enterDraft(false);
  expect(contents()).toEqual(['']);
  signIn('ada');
  enterDraft(false);
  expect(contents()).toEqual(['Market day', 'photo']);
});

test('a post whose upload failed makes room for one from the camera, and comes back after it', () => {
  openUploadWizard('reels');
  holdUploadWizard();
  openUploadWizard();
  holdUploadWizard();
  closeHeldWizard();
  leaveDraft();
  expect([overlays.get().isWizardOpen, ...contents()]).toEqual([false, '']);
  enterDraft(false);
  expect([draft.get().postType, ...contents()]).toEqual(['reels', 'Market day', 'photo']);
});
