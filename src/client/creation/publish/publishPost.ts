// Publishes the wizard's post in the background.
import { isBrowsing } from '#/client/common/isBrowsing.ts';
import { currentUserId, onAccountChange } from '#/services/accountScope.ts';
import { getAuthState, isCheckingSession, needsSignIn } from '#/services/auth/authState.ts';
import { readLocalMedia } from '#/services/device/localMedia.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import { CONNECTION_LOST, DeletedSince, publishRequests } from '#/services/publishService.ts';
import { resetPlace } from '#/services/state/feedScroll.ts';
import { openTab } from '#/services/state/navigation.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { closeUploadWizard, holdUploadWizard } from '#/services/state/overlays.ts';
import { beginUpload, closeUploadStatus, endUpload, publishing, setUploadProgress } from '#/services/state/publishing.ts';
import { type Committed, showCommitted } from './outcome.ts';
import { type PublishPayload, randomToken } from './payload.ts';
import { addRenditions } from './renditions.ts';
import { type PublishRun, type UploadedPostMedia, uploadMedia } from './uploadMedia.ts';

/** How long the upload card shows 100%. */
const CARD_LINGER_MS = 900;

const publishesInFlight = new Set<string>();
/** By publish key. A retry reuses the post's id, so it resumes its uploads and cannot create a second post. */
const unfinished = new Map<string, Pick<PublishRun, 'postId' | 'uploaded'>>();

/** Those of another account resume when its user returns. */
export function forgetUnfinishedPublishes(): void {
  for (const key of unfinished.keys()) if (key.startsWith(`${currentUserId()}:`)) unfinished.delete(key);
}

/** The wizard keeps the post for its account until that logs out. */
export function reportStoppedUpload(): void {
  const hint = currentUserId() && ' Switch back and tap Create to continue.';
  notify(`The upload was stopped because the account changed.${hint}`, 'error');
}

function fingerprint(url: string): string {
  const { file } = readLocalMedia(url);
  return file ? [file.name, file.size, file.lastModified, file.type].join(':') : url;
}

async function commit(payload: PublishPayload, run: PublishRun): Promise<Committed> {
  const { postId: id, requests, signal } = run;
  let media: UploadedPostMedia | undefined;
  try {
    media = await uploadMedia(payload, run);
    const { type, ...fields } = payload;
    const created = await requests.create({ ...fields, ...media, postType: type === 'reels' ? 'reel' : type });
    const stored = created ? undefined : (await requests.findCommitted())?.post;
    return { id, media, creator: created?.creator, mediaType: created?.mediaType, stored, wasReconciled: false };
  } catch (error) {
    signal.throwIfAborted();
    // The response may have been lost after the server stored the post, in this run or an earlier one.
    console.warn('[KELUMI] Publish request failed; checking whether the server committed the post', error);
    const stored = await requests.findCommitted();
    if (!stored) throw error;
    const { mediaUrls, post } = stored;
    return { id, media: media ?? { mediaUrls, posterUrl: post?.posterUrl }, stored: post, wasReconciled: true };
  }
}

/**
 * Resolves to whether the post is published, and never rejects. Success closes the wizard; a failure brings it back with the reason, or
 * shows a notice that leads to it if the user is busy.
 */
export async function publishPost(payload: PublishPayload): Promise<boolean> {
  const { type, caption, posterUrl, mediaUrls } = payload;
  const [mediaUrl] = mediaUrls;
  const key = `${currentUserId()}:${type}:${mediaUrls.map(fingerprint).join('::')}`;
  if (!mediaUrl || !requireAccount('Sign in to publish.') || publishesInFlight.has(key)) return false;
  if (isCheckingSession()) {
    notify('Checking your sign-in. Please try again in a moment.', 'info');
    return false;
  }
  publishesInFlight.add(key);
  const { postId, uploaded } = unfinished.get(key) ?? { postId: `${type === 'reels' ? 'reel' : type}_${randomToken()}`, uploaded: [] };
  unfinished.set(key, { postId, uploaded });

  resetPlace();
  openTab(type === 'reels' ? 'reels' : 'home');
  window.scrollTo({ top: 0, behavior: 'smooth' });
  closeUploadStatus();
  beginUpload({ id: postId, type, mediaUrl, posterUrl, caption });

  const controller = new AbortController();
  const { signal } = controller;
  const requests = publishRequests(postId, signal);
  const unsubscribe = onAccountChange(() => {
    controller.abort();
    endUpload(postId);
    closeUploadWizard();
    if (requests.wasCreateSent()) notify('Your post was already sent from the previous account. Check its profile.', 'info');
    else reportStoppedUpload();
  });
  signal.addEventListener('abort', () => {
    unsubscribe();
    publishesInFlight.delete(key);
  });
  const raiseProgress = (percent: number) => {
    const { upload, uploadProgress } = publishing.get();
    if (upload?.id === postId && percent > uploadProgress) setUploadProgress(percent);
  };

  try {
    const committed = await commit(payload, { postId, uploaded, requests, signal, raiseProgress });
    signal.throwIfAborted();
    unfinished.delete(key);
    raiseProgress(100);
    addRenditions(postId, mediaUrls, committed.media.mediaUrls);
    closeUploadWizard();
    setTimeout(endUpload, CARD_LINGER_MS, postId);
    showCommitted(payload, committed);
    return true;
  } catch (error) {
    if (signal.aborted) return false;
    if (error instanceof DeletedSince) unfinished.delete(key);
    publishing.set({ uploadError: failureText(error, error instanceof TypeError ? CONNECTION_LOST : 'Unknown upload error.') });
    // If the session has ended, the wizard returns after the sign-in.
    if (!isBrowsing() && !needsSignIn(getAuthState())) holdUploadWizard();
    endUpload(postId);
    return false;
  } finally {
    controller.abort();
  }
}
