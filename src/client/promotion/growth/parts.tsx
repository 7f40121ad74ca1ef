/*
 * Small building blocks shared by the dashboard sections: headings, quiet boxes, link text, copy
 * buttons and coloured statuses. They are plain presentation, apart from CopyButton, which reads
 * the last copied key from the growth store and passes clicks on to copyGrowthText.
 */
import { Check, Copy } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, cx, Tag } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { titleCase } from './formats.ts';
import type { Growth } from './growth.ts';
import { copyGrowthText } from './invite.ts';

/** The heading of a section, which the cards below it share. */
export function SectionHeading({ title, badge, children }: { title: string; badge?: string; children: ReactNode }) {
  return (
    <header className="pt-2">
      <div className="flex items-center justify-between gap-3">
        <h2 className="text-xl font-extrabold text-white">{title}</h2>
        {badge && <Tag variant="success">{badge}</Tag>}
      </div>
      <p className="mt-1 text-sm text-muted">{children}</p>
    </header>
  );
}

/** A quiet box for a link or a remark inside a card. */
export function Inset({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <div className="rounded-card bg-white/4 px-4 py-3 text-sm text-soft">
      {title && <p className="mb-0.5 text-xs text-muted">{title}</p>}
      {children}
    </div>
  );
}

/**
 * A link has few places to break, so wrap-anywhere keeps a long one from overflowing a narrow
 * card.
 */
export const LinkText = ({ children }: { children: string }) => (
  <p className="font-mono text-xs leading-5 text-soft wrap-anywhere">{children}</p>
);

interface CopyButtonProps {
  growth: Growth;
  text: string;
  /** Only the button with the key that was copied last says "Copied". */
  copyKey: string;
  label: string;
}

export function CopyButton({ growth, text, copyKey, label }: CopyButtonProps) {
  // Buttons that share a key change together. The main link on the overview and the same link in
  // the links section both use the link's code, so copying in one place marks it in the other.
  const isCopied = useStore(growth, (state) => state.copiedKey === copyKey);
  return (
    <Button
      size="small"
      icon={isCopied ? Check : Copy}
      onClick={() => copyGrowthText(growth, text, copyKey)}
      className="justify-self-start"
    >
      {isCopied ? 'Copied' : label}
    </Button>
  );
}

/**
 * The keys are the raw lower-case statuses from the data, not the text shown.
 */
const STATUS_COLOURS: Record<string, string> = {
  active: 'text-green',
  approved: 'text-green',
  available: 'text-green',
  paid: 'text-green',
  pending: 'text-amber',
  disputed: 'text-red-soft',
  failed: 'text-red-soft',
  rejected: 'text-red-soft',
  reversed: 'text-red-soft',
};

/**
 * The colour is looked up before titleCase changes the text. "pending" becomes amber, while a
 * status missing from the table falls back to text-soft and is still displayed.
 */
export const Status = ({ children }: { children: string }) => (
  <span className={cx('font-bold', STATUS_COLOURS[children] ?? 'text-soft')}>{titleCase(children)}</span>
);
