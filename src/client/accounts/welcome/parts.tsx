import { CircleAlert } from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { useStore } from '#/services/lib/index.ts';
import type { Flow, Host, WelcomeState } from './flow.ts';

export interface StepProps {
  flow: Flow;
  host: Host;
}

export const useFlow = (flow: Flow): WelcomeState => useStore(flow, (state) => state);

const BODY = 'flex grow flex-col gap-4 *:last:mt-auto';

interface StepFrameProps {
  /** A small line above the heading. */
  above?: string;
  heading: ReactNode;
  text?: ReactNode;
  /** Makes it a form, with faults that the step itself explains. */
  onSubmit?(): unknown;
  /** The last one stands at the lower edge, where the thumb is. */
  children: ReactNode;
}

/** What a step says, and below it what can be done. */
export function StepFrame({ above, heading, text, onSubmit, children }: StepFrameProps) {
  const frame = useRef<HTMLElement>(null);
  useEffect(() => {
    const step = frame.current;
    // The step before may have been scrolled, and its focus went with it.
    step?.closest('[data-wumble]')?.scrollIntoView({ block: 'start' });
    if (!step?.contains(document.activeElement)) step?.focus({ preventScroll: true });
  }, []);
  return (
    <section
      ref={frame}
      tabIndex={-1}
      className="wumble-step flex grow flex-col transition duration-250 ease-out outline-none starting:translate-y-2 starting:opacity-0"
    >
      <header className="mx-auto mb-5 grid max-w-90 gap-1.5 text-center text-balance wrap-anywhere">
        {above && <p className="text-sm font-bold text-amber">{above}</p>}
        <h2 className="text-2xl font-extrabold text-white">{heading}</h2>
        {text && <p className="text-soft">{text}</p>}
      </header>
      {onSubmit ? (
        <form
          noValidate
          onSubmit={(event) => {
            event.preventDefault();
            onSubmit();
          }}
          className={BODY}
        >
          {children}
        </form>
      ) : (
        <div className={BODY}>{children}</div>
      )}
    </section>
  );
}

/** Stands above the fields, since most faults are to be mended there, and comes into sight. */
export function ErrorBox({ children }: { children: string | null }) {
  const box = useRef<HTMLParagraphElement>(null);
  useEffect(() => {
    if (children) box.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [children]);
  if (!children) return null;
  return (
    <p ref={box} role="alert" className="flex items-start gap-2.5 rounded-card bg-red/14 px-4 py-3 text-sm text-red-soft">
      <CircleAlert aria-hidden size={18} className="shrink-0" />
      <span className="min-w-0">{children}</span>
    </p>
  );
}
