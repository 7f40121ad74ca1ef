import { Check, Copy } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Button } from '#/client/kit/index.ts';
import { copyText, notify } from '#/services/lib/index.ts';

const COPIED_MS = 2500;

export function RecoveryCodeBox({ title, code }: { title: string; code: string }) {
  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);

  const copy = () =>
    copyText(code).then(
      () => {
        setCopied(true);
        notify('Recovery code copied to clipboard', 'gold');
      },
      () => notify('Could not copy. Write the code down.', 'error'),
    );

  return (
    <section
      aria-label={title}
      className="flex flex-col items-center gap-3 rounded-media border border-dashed border-amber/50 bg-amber/6 px-3 py-5"
    >
      <h4 className="text-sm font-semibold text-soft">{title}</h4>
      {/* Dragging across the code selects it instead of swiping the sheet. */}
      <code data-base-ui-swipe-ignore className="text-center font-mono text-xl font-bold tracking-wider text-amber select-all">
        {code}
      </code>
      <Button size="small" icon={isCopied ? Check : Copy} onClick={copy}>
        {isCopied ? 'Copied' : 'Copy Code'}
      </Button>
    </section>
  );
}
