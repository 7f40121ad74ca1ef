/*
 * Asks for a reason and optional details, then sends a report on one message through
 * messagingService. The parent decides which message is meant and closes the dialog by clearing
 * messageId in onClose. While a report is on its way the sheet cannot be dismissed and Cancel is
 * disabled. Success closes the dialog; a failure leaves it open with the input kept for another
 * try.
 */
import { useState } from 'react';
import { Button, Field, RadioList, type RadioOption, Sheet } from '#/client/kit/index.ts';
import { isSessionEnded, notify } from '#/services/lib/index.ts';
import { messagingService } from '#/services/messagingService.ts';
import type { MessageReportReason } from '#/shared/wire/messages.ts';

const MAX_DETAILS = 1000;

/**
 * Shown in this order. The type rejects a value that the wire format lacks, but it does not notice
 * a reason missing from this list.
 */
const REASONS: RadioOption<MessageReportReason>[] = [
  { value: 'spam', label: 'Spam or unwanted promotion' },
  { value: 'scam', label: 'Scam or fraud' },
  { value: 'illegal_sales', label: 'Illegal goods or services' },
  { value: 'harassment', label: 'Harassment or bullying' },
  { value: 'hate', label: 'Hateful or abusive content' },
  { value: 'sexual_content', label: 'Sexual content' },
  { value: 'violence', label: 'Threats or violent content' },
  { value: 'other', label: 'Something else' },
];

/** Open while it has a `messageId`. */
export default function ReportMessageDialog({ messageId, onClose }: { messageId: string | null; onClose(): void }) {
  // Starts with a reason already chosen, so submit needs no check for an empty one.
  const [reason, setReason] = useState<MessageReportReason>('spam');
  const [details, setDetails] = useState('');
  const [isSubmitting, setIsSubmitting] = useState(false);

  const submit = async () => {
    // Narrows messageId to a string for the call below; with null the sheet is closed and there is
    // nothing to report.
    if (!messageId) return;
    // Details of only spaces become undefined, so they count as not given.
    const report = { reason, details: details.trim() || undefined };
    setIsSubmitting(true);
    try {
      await messagingService.reportMessage(messageId, report);
      notify('Message reported. Our team can review it.', 'success', { subject: 'report' });
      onClose();
    } catch (error) {
      console.error('Message report failed:', error);
      // An ended session gets no message from here, only the log entry above; any other failure
      // asks the user to try again.
      if (!isSessionEnded(error)) notify('Could not report this message. Please try again.', 'error', { subject: 'report' });
    }
    // Reached after success and failure alike, because the catch does not rethrow. Left out, the
    // sheet would stay locked after a failed report.
    setIsSubmitting(false);
  };

  return (
    <Sheet
      open={messageId !== null}
      onClose={onClose}
      dismissible={!isSubmitting}
      title="Report message"
      closeLabel="Close report dialog"
      header={<p className="-mt-2 text-sm text-muted">Choose the reason that best describes the problem.</p>}
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button disabled={isSubmitting} onClick={onClose}>
            Cancel
          </Button>
          <Button variant="danger" loading={isSubmitting} onClick={submit}>
            {isSubmitting ? 'Submitting…' : 'Submit report'}
          </Button>
        </div>
      }
    >
      <RadioList label="Reason" name="message-report-reason" options={REASONS} value={reason} onChange={setReason} />
      <Field
        label="Additional details (optional)"
        placeholder="Tell us a little more…"
        rows={3}
        maxLength={MAX_DETAILS}
        value={details}
        onChange={setDetails}
        className="mt-4"
      />
    </Sheet>
  );
}
