/*
 * Shows a banner with an Undo button for eight seconds after a deletion. Either the timer runs out
 * and calls `onExpired`, or a click clears it and waits for `restorePost`. The banner never hides
 * itself, so the parent has to remove it in both callbacks.
 */
import { Trash2 } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Banner, Button } from '#/client/kit/index.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { restorePost } from '#/services/postService.ts';

const UNDO_MS = 8000;

const POST_TEXTS = { deleted: 'Post deleted', restored: 'Post restored' };

interface DeletedPostNoticeProps {
  postId: string;
  texts?: typeof POST_TEXTS;
  onRestored(): void;
  /** Called when the time to undo has passed. */
  onExpired(): void;
}

/** The Undo banner after a deletion. Clicking Undo stops the timer, so the banner stays if the request fails. */
export default function DeletedPostNotice({ postId, texts = POST_TEXTS, onRestored, onExpired }: DeletedPostNoticeProps) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isBusy, setIsBusy] = useState(false);
  // Calls the latest `onExpired` without being an effect dependency, so a parent that passes a new
  // function on each render does not restart the countdown.
  const expire = useEffectEvent(onExpired);
  useEffect(() => {
    timer.current = setTimeout(() => expire(), UNDO_MS);
    return () => clearTimeout(timer.current);
  }, []);

  const undoDelete = async () => {
    clearTimeout(timer.current);
    setIsBusy(true);
    try {
      await restorePost(postId);
      notify(texts.restored, 'success');
      onRestored();
    } catch (error) {
      notifyFailure(error, 'Could not undo deletion.');
      // Only a failure frees the button for another try. After a success it stays busy until the
      // parent removes the banner.
      setIsBusy(false);
    }
  };

  return (
    <Banner
      position="bottom"
      icon={Trash2}
      title={texts.deleted}
      action={
        <Button size="small" variant="quiet" loading={isBusy} onClick={undoDelete}>
          Undo
        </Button>
      }
    />
  );
}
