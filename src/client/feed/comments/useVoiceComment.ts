/*
 * Records a short voice note, holds it for a preview and posts it as a comment, for accounts whose
 * plan includes this. A finished recording lands in the note state; posting uploads its file first
 * and then sends a comment that refers to the audio URL. Recording and posting each check the plan
 * again, and a new recording or a discard drops the held note.
 */
import { useState } from 'react';
import { type Recording, useRecorder } from '#/client/kit/index.ts';
import { postComment, uploadVoiceNote } from '#/services/commentsService.ts';
import { formatDuration, notify, notifyFailure, useRequest } from '#/services/lib/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { kelumiSubscriptionService, type ProductSubscription } from '#/services/subscriptionService.ts';
import { isSaved } from './drawer.ts';
import type { ComposerProps } from './useComposer.ts';

export const MAX_NOTE_SECONDS = 30;
/** The server rejects shorter notes, so shorter recordings are reported as three seconds. */
const MIN_NOTE_SECONDS = 3;

/** Whether any of the plans is active and includes voice comments. */
export function allowsVoiceComments(plans: ProductSubscription[], now = Date.now()): boolean {
  // The defaults pull in opposite directions: a plan without a start has begun, but one without an
  // expiry has the value 0 and so counts as expired. The expiry moment itself is no longer
  // covered.
  return plans.some(({ productType, planId, status, startsAt = 0, expiresAt = 0 }) => {
    if (status !== 'active' || startsAt > now || expiresAt <= now) return false;
    if (productType === 'comment_creator') return planId === 'comment_creator_pro';
    return productType === 'creator_tools' && (planId === 'creator_pro' || planId === 'creator_elite');
  });
}

export function useVoiceComment({ post, comments, replyTarget, onPosted }: ComposerProps) {
  const { data: plans } = useRequest('plans', () => kelumiSubscriptionService.get());
  // Stays false while the plans are loading or if they could not be loaded, so voice comments are
  // off until a plan is confirmed.
  const voiceCommentsEnabled = plans !== undefined && allowsVoiceComments(plans);
  const [note, setNote] = useState<Recording>();
  const [isPosting, setIsPosting] = useState(false);
  const recorder = useRecorder({
    maxSeconds: MAX_NOTE_SECONDS,
    // Limits the length to between 3 and 30 seconds: 1 becomes 3, 12 stays 12 and 31 becomes 30.
    // The file itself is not changed.
    onDone: ({ file, seconds }) => setNote({ file, seconds: Math.min(MAX_NOTE_SECONDS, Math.max(MIN_NOTE_SECONDS, seconds)) }),
    onFailure: () => notify('Kelumi cannot use your microphone. Allow it in your browser and try again.', 'error'),
  });

  const startVoiceRecording = () => {
    if (!voiceCommentsEnabled)
      return notify('Voice comments are available with Comment Creator Pro, Creator Pro or Creator Elite.', 'gold');
    // The earlier note is dropped before recording starts, so it cannot be posted by mistake if
    // the new recording fails.
    setNote(undefined);
    recorder.start();
  };

  const discardVoiceNote = () => {
    setNote(undefined);
    notify('Voice recording discarded', 'success');
  };

  const postVoiceNote = async () => {
    if (!voiceCommentsEnabled) return notify('Voice comments are available with Comment Creator Pro.', 'gold');
    if (!note || isPosting) return;
    if (!requireAccount('Sign in to post a voice note.')) return;
    // A reply needs a parent that the server knows. This is checked before the upload, so no audio
    // is sent for a reply that cannot be saved.
    if (replyTarget && !isSaved(replyTarget)) return notify('This demo comment cannot receive a saved voice reply yet.', 'gold');
    setIsPosting(true);
    try {
      const { mediaUrl } = await uploadVoiceNote(post.id, note.file);
      // The duration comes from the limited seconds, not from the length of the file.
      const fields = { text: 'Voice note', audioUrl: mediaUrl, audioDuration: formatDuration(note.seconds), parentId: replyTarget?.id };
      const response = await comments.send(() => postComment(post.id, fields, 'Could not save your voice note.'));
      onPosted(response.comments?.at(-1)?.id, replyTarget);
      notify(replyTarget ? `Voice reply posted to @${replyTarget.creatorName}` : 'Voice note posted and saved', 'success');
      // Reached only after a successful save. After a failure the note is still held and can be
      // posted again without a new recording.
      setNote(undefined);
    } catch (error) {
      notifyFailure(error, 'Your voice note could not be saved. Please try again.');
    }
    setIsPosting(false);
  };

  return {
    voiceCommentsEnabled,
    isRecording: recorder.state !== 'idle',
    seconds: recorder.seconds,
    startVoiceRecording,
    stopVoiceRecording: recorder.stop,
    note,
    discardVoiceNote,
    isPosting,
    postVoiceNote,
  };
}

export type VoiceState = ReturnType<typeof useVoiceComment>;
