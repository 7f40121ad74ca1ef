/*
 * Renders a button that copies a text and then swaps its icon and label until a three-second timer
 * resets them. The swap happens only if `copyAndNotify` resolves to true.
 */
import { Check, Copy } from 'lucide-react';
import { type ComponentProps, useEffect, useState } from 'react';
import { Button } from '#/client/kit/index.ts';
import { copyAndNotify } from '#/services/lib/index.ts';

const COPIED_MS = 3000;

interface CopyButtonProps extends Omit<ComponentProps<typeof Button>, 'icon' | 'onClick'> {
  text: string;
  /** The toasts. */
  success: string;
  failure: string;
}

/** Copies a text, and reads "Copied" for a moment. */
export function CopyButton({ text, success, failure, children, ...button }: CopyButtonProps) {
  const [isCopied, setCopied] = useState(false);
  // A second successful copy during the three seconds leaves the state unchanged, so the timer
  // keeps counting from the first.
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);
  return (
    <Button {...button} icon={isCopied ? Check : Copy} onClick={async () => setCopied(await copyAndNotify(text, success, failure))}>
      {isCopied ? 'Copied' : children}
    </Button>
  );
}
