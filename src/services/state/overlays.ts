import { onAccountChange } from '../accountScope.ts';
import { createStore, notify } from '../lib/index.ts';
import type { FeedPost, ReelItem } from '../records.ts';
import { publishing } from './publishing.ts';

/** Anything that can be commented on, tipped or shared. */
export type OpenedPost = FeedPost | ReelItem;

export type WizardPostType = 'post' | 'reels';

/** The `beforeinstallprompt` event, kept until the user chooses to install the app. */
export interface InstallPrompt extends Event {
  prompt(): Promise<unknown>;
  readonly userChoice: Promise<{ outcome: 'accepted' | 'dismissed' }>;
}

interface OverlaysState {
  commentsPost: OpenedPost | null;
  highlightedCommentId: string | null;
  /** The post of the "Send to" sheet. */
  sharedPost: OpenedPost | null;
  isWizardOpen: boolean;
  /** The wizard is open but hidden, with a post whose upload failed while the user was busy. A notice leads back to it. */
  isWizardHeld: boolean;
  wizardPostType: WizardPostType;
  isEditorialOpen: boolean;
  isShareAppOpen: boolean;
  isFounderLabOpen: boolean;
  installPrompt: InstallPrompt | null;
}

const isFounderLabRequested = () => new URLSearchParams(globalThis.location?.search).get('founder_qa') === 'support';

export const overlays = createStore<OverlaysState>({
  commentsPost: null,
  highlightedCommentId: null,
  sharedPost: null,
  isWizardOpen: false,
  isWizardHeld: false,
  wizardPostType: 'post',
  isEditorialOpen: false,
  isShareAppOpen: false,
  isFounderLabOpen: isFounderLabRequested(),
  installPrompt: null,
});

onAccountChange(() => overlays.set({ commentsPost: null, highlightedCommentId: null, sharedPost: null }));

export const openComments = (post: OpenedPost): void => overlays.set({ commentsPost: post, highlightedCommentId: null });

/** Opens the comments of a post and highlights one of them. */
export function openCommentContext(post: OpenedPost | null | undefined, commentId?: string | null): void {
  if (post) overlays.set({ commentsPost: post, highlightedCommentId: commentId || null });
}

export const closeComments = (): void => overlays.set({ commentsPost: null, highlightedCommentId: null });

export const openPostShare = (post: OpenedPost): void => overlays.set({ sharedPost: post });
export const closePostShare = (): void => overlays.set({ sharedPost: null });

export function openUploadWizard(wizardPostType: WizardPostType = 'post'): void {
  const { isWizardOpen } = overlays.get();
  // The wizard stays open but hidden while its post uploads.
  if (isWizardOpen && publishing.get().upload) notify('Your last post is still uploading.', 'info');
  // And after a failure, when it returns with the type that it had.
  else if (isWizardOpen) overlays.set({ isWizardHeld: false });
  else overlays.set({ isWizardOpen: true, isWizardHeld: false, wizardPostType });
}

export const holdUploadWizard = (): void => overlays.set({ isWizardHeld: true });
export const closeUploadWizard = (): void => overlays.set({ isWizardOpen: false, isWizardHeld: false, wizardPostType: 'post' });

export const openEditorial = (): void => overlays.set({ isEditorialOpen: true });
export const closeEditorial = (): void => overlays.set({ isEditorialOpen: false });

export const openShareApp = (): void => overlays.set({ isShareAppOpen: true });
export const closeShareApp = (): void => overlays.set({ isShareAppOpen: false });

export const closeFounderLab = (): void => overlays.set({ isFounderLabOpen: false });

export const keepInstallPrompt = (installPrompt: InstallPrompt): void => overlays.set({ installPrompt });
