import { Check, CheckCheck, Clock3 } from 'lucide-react';
import { cx } from '#/client/kit/index.ts';
import type { ChatMessage } from './chatMessage.ts';

const TICKS = {
  sending: { Icon: Clock3, title: 'Sending' },
  sent: { Icon: Check, title: 'Sent' },
  delivered: { Icon: CheckCheck, title: 'Delivered' },
  read: { Icon: CheckCheck, title: 'Read' },
};

/** Mixed with the text colour, so that it stands out on light and on dark bubbles. */
const READ_COLOUR = 'text-[color-mix(in_oklab,var(--color-blue)_62%,currentColor)] *:stroke-3';

/** The tick after the time of an own message. A message is "Sent" only once the server has it. */
export function ReadReceipt({ status = 'sent', activeNow = false }: { status?: ChatMessage['status']; activeNow?: boolean }) {
  const { Icon, title } = TICKS[status === 'sent' && activeNow ? 'delivered' : status];
  return (
    <span role="img" aria-label={title} title={title} className={cx('inline-flex', status === 'read' && READ_COLOUR)}>
      <Icon size={status === 'sending' ? 12 : 14} aria-hidden />
    </span>
  );
}
