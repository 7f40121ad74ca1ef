/*
 * Shows a sheet with a list of reasons and sends the chosen one with the id of the reported
 * content. Submitting first checks for an account, then calls `socialService`, and ends in a toast
 * either way. Success also closes the sheet, while a failure leaves it open with the choice kept.
 */
import { useState } from 'react';
import { Button, RadioList, Sheet } from '#/client/kit/index.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import type { ContentReport } from '#/shared/wire/social.ts';

/**
 * Pairs of the value sent to the server and the label shown to the user, in display order.
 */
export type ReportReasons = readonly (readonly [reason: ContentReport['reason'], label: string])[];

const REASONS: ReportReasons = [
  ['spam', 'Spam or promotional'],
  ['harassment', 'Harassment or hate speech'],
  ['sexual_content', 'Inappropriate media'],
  ['scam', 'Misinformation or scam'],
  ['other', 'Other violation'],
];

interface ReportSheetProps {
  open: boolean;
  onClose(): void;
  /** The id of a post, reel, comment or user. */
  contentId: string;
  title?: string;
  /** The line above the reasons. */
  question?: string;
  reasons?: ReportReasons;
  /** Shown for every failure, instead of the server's message. */
  failure?: string;
  /** Builds the success toast from the label of the chosen reason. */
  successMessage?(reason: string, alreadyReported: boolean): string;
}

/** Asks for a reason and submits the report to the moderators. */
export function ReportSheet(props: ReportSheetProps) {
  const { open, onClose, contentId, title = 'Report post', successMessage = () => 'Report submitted for review' } = props;
  const { question = 'Help us understand why you are reporting this post:', reasons = REASONS, failure } = props;
  // This value is sent if the user picks nothing, so a custom `reasons` list should contain it.
  const [chosen, setChosen] = useState<ContentReport['reason']>('spam');
  const [isSending, setIsSending] = useState(false);

  const send = async () => {
    // Stops before the busy state is set, so a user without an account finds the button still
    // usable.
    if (!requireAccount('Sign in to send a report.')) return;
    setIsSending(true);
    try {
      const { alreadyReported } = await socialService.reportContent({ contentId, reason: chosen });
      // Looks up the label for the message: "scam" gives "Misinformation or scam" with the default
      // reasons. The default message ignores both arguments.
      notify(successMessage(reasons.find(([reason]) => reason === chosen)?.[1] ?? '', alreadyReported), 'success', { subject: 'report' });
      onClose();
    } catch (error) {
      notifyFailure(failure ?? error, 'Could not submit report.', { subject: 'report' });
    }
    // Runs after both outcomes, as the catch block swallows the error.
    setIsSending(false);
  };

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={title}
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button onClick={onClose}>Cancel</Button>
          <Button variant="danger" loading={isSending} onClick={send}>
            Submit Report
          </Button>
        </div>
      }
    >
      <p className="text-muted">{question}</p>
      <RadioList
        label={title}
        options={reasons.map(([value, label]) => ({ value, label }))}
        value={chosen}
        onChange={setChosen}
        className="mt-3"
      />
    </Sheet>
  );
}
