/*
 * Offers to undo a deletion in a banner at the bottom of the page. A timer started on mount ends
 * the offer, unless a press on Undo stops it first and sends the restore request.
 */
import { Trash2 } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Banner, Button } from '#/client/kit/index.ts';
import { apiClient } from '#/services/api/apiClient.ts';
import { postPath } from '#/services/api/postPath.ts';
import { readData } from '#/services/api/readData.ts';
import { failureText } from '#/services/lib/index.ts';
import type { AddToast } from '../types.ts';

const UNDO_MS = 8000;

interface DeletedPostNoticeProps {
  postId: string;
  onRestored(): void;
  /** The time to undo is over. */
  onGone(): void;
  onAddToast: AddToast;
}

/** For a short while a deleted post can be taken back. Once somebody has tried, the offer stays until it works. */
export default function DeletedPostNotice({ postId, onRestored, onGone, onAddToast }: DeletedPostNoticeProps) {
  // Kept in a ref because both the effect's cleanup and the undo handler must clear the same
  // timer.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isBusy, setIsBusy] = useState(false);
  // Calls the newest callback when the time is up, without a changed callback restarting the
  // countdown.
  const leave = useEffectEvent(onGone);
  useEffect(() => {
    timer.current = setTimeout(() => leave(), UNDO_MS);
    return () => clearTimeout(timer.current);
  }, []);

  const undoDelete = async () => {
    // Stopped before the request, so a slow answer cannot let the notice expire midway.
    clearTimeout(timer.current);
    setIsBusy(true);
    try {
      readData(await apiClient.patch(postPath(postId), { restore: true }), 'Could not undo deletion.');
      onAddToast('Post restored', 'success');
      onRestored();
    } catch (error) {
      onAddToast(failureText(error, 'Could not undo deletion'), 'error');
      // Only a failure frees the button again. After a success it stays busy until the parent
      // removes the notice.
      setIsBusy(false);
    }
  };

  return createPortal(
    <Banner
      place="bottom"
      icon={Trash2}
      title="Post deleted"
      className="md:right-6 md:left-auto md:w-90"
      action={
        <Button size="small" variant="quiet" busy={isBusy} onClick={undoDelete}>
          Undo
        </Button>
      }
    />,
    document.body,
  );
}
