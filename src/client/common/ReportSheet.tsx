import { Check } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, Sheet } from '#/client/kit/index.ts';
import { failureText, notify } from '#/services/lib/index.ts';
import { socialService } from '#/services/socialService.ts';
import type { ContentReport } from '#/shared/wire/social.ts';

const REASONS = [
  ['spam', 'Spam or promotional'],
  ['harassment', 'Harassment or hate speech'],
  ['sexual_content', 'Inappropriate media'],
  ['scam', 'Misinformation or scam'],
  ['other', 'Other violation'],
] as const satisfies [ContentReport['reason'], string][];

interface ReportSheetProps {
  open: boolean;
  onClose(): void;
  /** A post, a reel, a comment or a person. */
  contentId: string;
  title?: string;
  /** The line above the reasons. */
  question?: string;
  /** What to say once the report has arrived; it gets the chosen reason in words. */
  thanks?(reason: string, alreadyReported: boolean): string;
}

/** Asks what is wrong and sends it to the people who look into it. */
export function ReportSheet(props: ReportSheetProps) {
  const { open, onClose, contentId, title = 'Report post', thanks = () => 'Report submitted for review' } = props;
  const { question = 'Help us understand why you are reporting this post:' } = props;
  const [chosen, setChosen] = useState<ContentReport['reason']>('spam');
  const [isSending, setIsSending] = useState(false);

  const send = async () => {
    setIsSending(true);
    try {
      const { alreadyReported } = await socialService.reportContent({ contentId, reason: chosen });
      notify(thanks(REASONS.find(([reason]) => reason === chosen)?.[1] ?? '', alreadyReported));
      onClose();
    } catch (error) {
      notify(failureText(error, 'Could not submit report.'), 'error');
    }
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
          <Button variant="danger" busy={isSending} onClick={send}>
            Submit Report
          </Button>
        </div>
      }
    >
      <p className="text-muted">{question}</p>
      <div role="radiogroup" aria-label={title} className="mt-3 flex flex-col gap-1.5">
        {REASONS.map(([reason, label]) => (
          <label
            key={reason}
            className={cx(
              'flex min-h-12 cursor-pointer items-center justify-between gap-3 rounded-card px-4 font-semibold text-white transition-colors',
              'has-focus-visible:outline-2 has-focus-visible:outline-amber',
              chosen === reason ? 'bg-amber/12' : 'bg-card hover:bg-raised',
            )}
          >
            <input
              type="radio"
              name={`report-${contentId}`}
              className="sr-only"
              checked={chosen === reason}
              onChange={() => setChosen(reason)}
            />
            {label}
            {chosen === reason && <Check aria-hidden size={18} className="shrink-0 text-amber" />}
          </label>
        ))}
      </div>
    </Sheet>
  );
}
