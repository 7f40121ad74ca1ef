import { useState } from 'react';
import { CaptionDialog, DeleteDialog } from '#/client/common/OwnerDialogs.tsx';
import { type ReportReasons, ReportSheet } from '#/client/common/ReportSheet.tsx';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { deletePost, editCaption } from '#/services/postService.ts';
import type { ReelItem } from '#/services/records.ts';
import { deleteReel } from '#/services/state/reels.ts';
import { isReaction } from './feedReels.ts';
import { removeReaction } from './localReactions.ts';
import { closeReelSheet, type ReelSheetName, reelsScreen } from './reelsScreen.ts';
import { EpisodeSheet } from './series/EpisodeSheet.tsx';

const EDIT_TEXTS = {
  eyebrow: 'KELUMI • YOUR REEL',
  title: 'Edit Reel caption',
  placeholder: 'Write a caption for your Reel...',
  note: 'Your media stays unchanged.',
  saved: 'Reel caption updated.',
  failure: 'Could not update this Reel.',
};

const DELETE_TEXTS = { title: 'Delete this Reel?', keep: 'Keep Reel', confirm: 'Delete Reel' };
const DELETE_FAILURE = 'Could not delete this Reel.';

const REPORT_REASONS: ReportReasons = [
  ['spam', 'Spam'],
  ['harassment', 'Harassment or bullying'],
  ['hate', 'Hate speech'],
  ['violence', 'Violence'],
  ['sexual_content', 'Sexual content'],
  ['scam', 'Scam or fraud'],
  ['other', 'Other'],
];

const reportResult = (_reason: string, alreadyReported: boolean): string =>
  alreadyReported
    ? 'You have already reported this Reel. Our team can review the existing report.'
    : 'Report submitted. Thank you for helping keep Kelumi safe.';

async function removeReel(reel: ReelItem): Promise<void> {
  if (isReaction(reel)) return removeReaction(reel);
  await deletePost(reel.id, DELETE_FAILURE);
  deleteReel(reel.id);
  reelsScreen.set({ lastDeletedReel: reel });
}

/** A reel's episode list and the dialogs of its options menu, in one chunk. */
export default function ReelSheets({ reel, open }: { reel: ReelItem; open: ReelSheetName | undefined }) {
  const [isDeleting, setIsDeleting] = useState(false);
  const saveCaption = async (caption: string) => {
    if (!isReaction(reel)) await editCaption(reel.id, caption, EDIT_TEXTS.failure);
  };
  const confirmDelete = async () => {
    setIsDeleting(true);
    try {
      await removeReel(reel);
      closeReelSheet();
      notify('Video deleted.');
    } catch (error) {
      notifyFailure(error, DELETE_FAILURE);
    }
    setIsDeleting(false);
  };

  return (
    <>
      <EpisodeSheet reel={reel} open={open === 'episodes'} />
      <CaptionDialog open={open === 'edit'} onClose={closeReelSheet} dismissible="back" post={reel} texts={EDIT_TEXTS} save={saveCaption} />
      <DeleteDialog
        open={open === 'delete'}
        onClose={closeReelSheet}
        dismissible={!isDeleting}
        post={reel}
        texts={DELETE_TEXTS}
        isDeleting={isDeleting}
        onConfirm={confirmDelete}
      >
        {isReaction(reel)
          ? 'This reaction exists only on this device. Deleting it cannot be undone.'
          : 'It will be removed from your Reels and profile. You can undo this for 8 seconds after deleting.'}
      </DeleteDialog>
      <ReportSheet
        open={open === 'report'}
        onClose={closeReelSheet}
        contentId={reel.id}
        title="Report Reel"
        question="Why are you reporting this Reel?"
        reasons={REPORT_REASONS}
        successMessage={reportResult}
        failure="We could not submit the report. Please try again."
      />
    </>
  );
}
