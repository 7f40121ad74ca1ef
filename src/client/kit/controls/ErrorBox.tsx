/*
 * Shows a form's error as an alert, and renders nothing while there is none.
 */
import { CircleAlert } from 'lucide-react';
import { useEffect, useRef } from 'react';

/** The error message of a form. Scrolls itself into view. */
export function ErrorBox({ children }: { children: string | null }) {
  const box = useRef<HTMLParagraphElement>(null);
  // Runs when the message changes, so rendering the same error again doesn't scroll. As a hook it
  // must stay above the early return.
  useEffect(() => {
    if (children) box.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [children]);
  if (!children) return null;
  return (
    <p ref={box} role="alert" className="flex gap-2.5 rounded-card bg-red/14 px-4 py-3 text-left text-sm font-semibold text-red-soft">
      <CircleAlert aria-hidden size={18} className="shrink-0" />
      <span className="min-w-0">{children}</span>
    </p>
  );
}
