import { useEffect, useState } from 'react';
import { type Recording, useRecorder } from '#/client/kit/index.ts';
import { currentUserId } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { failureText, formatDuration } from '#/services/lib/index.ts';
import { kelumiSubscriptionService, type ProductSubscription } from '#/services/subscriptionService.ts';
import { isSaved } from './drawer.ts';
import { uploadVoiceNote } from './uploads.ts';
import type { ComposerProps } from './useComposer.ts';

export const LONGEST_NOTE = 30;
/** The server takes no shorter ones, so a short word counts as three seconds. */
const SHORTEST_NOTE = 3;

/** Whether one of the plans lets its holder speak in comments. */
export function opensVoiceComments(plans: ProductSubscription[], now = Date.now()): boolean {
  return plans.some(({ productType, planId, status, startsAt = 0, expiresAt = 0 }) => {
    if (status !== 'active' || startsAt > now || expiresAt <= now) return false;
    if (productType === 'comment_creator') return planId === 'comment_creator_pro';
    return productType === 'creator_tools' && (planId === 'creator_pro' || planId === 'creator_elite');
  });
}

/** Records, keeps and posts a voice note. */
export function useVoiceComment({ post, comments, replyTarget, onPosted, onAddToast }: ComposerProps) {
  const [voiceCommentsEnabled, setVoiceCommentsEnabled] = useState(false);
  const [note, setNote] = useState<Recording>();
  const [isPosting, setIsPosting] = useState(false);
  const recorder = useRecorder({
    limit: LONGEST_NOTE,
    onDone: ({ file, seconds }) => setNote({ file, seconds: Math.min(LONGEST_NOTE, Math.max(SHORTEST_NOTE, seconds)) }),
    onFailure: () => onAddToast('Kelumi cannot use your microphone. Allow it in your browser and try again.', 'gold'),
  });

  useEffect(() => {
    kelumiSubscriptionService.get().then(
      (plans) => setVoiceCommentsEnabled(opensVoiceComments(plans)),
      // Without an answer there is no voice.
      () => {},
    );
  }, []);

  const startVoiceRecording = () => {
    if (!voiceCommentsEnabled)
      return onAddToast('Voice comments are available with Comment Creator Pro, Creator Pro or Creator Elite.', 'gold');
    setNote(undefined);
    recorder.start();
  };

  const discardVoiceNote = () => {
    setNote(undefined);
    onAddToast('Voice recording discarded', 'success');
  };

  const postVoiceNote = async () => {
    if (!voiceCommentsEnabled) return onAddToast('Voice comments are available with Comment Creator Pro.', 'gold');
    if (!note || isPosting) return;
    if (!currentUserId()) return onAddToast('Sign in to post a voice note.', 'gold');
    if (replyTarget && !isSaved(replyTarget)) return onAddToast('This demo comment cannot receive a saved voice reply yet.', 'gold');
    setIsPosting(true);
    try {
      const { mediaUrl } = await uploadVoiceNote(post.id, note.file);
      const fields = { text: 'Voice note', audioUrl: mediaUrl, audioDuration: formatDuration(note.seconds), parentId: replyTarget?.id };
      const answer = await comments.send(() => engage(post.id, 'comment', fields, 'Could not save your voice note.'));
      onPosted(answer.comments?.at(-1)?.id, replyTarget);
      onAddToast(replyTarget ? `Voice reply posted to @${replyTarget.creatorName}` : 'Voice note posted and saved', 'success');
      setNote(undefined);
    } catch (error) {
      onAddToast(failureText(error, 'Your voice note could not be saved. Please try again.'), 'gold');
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
