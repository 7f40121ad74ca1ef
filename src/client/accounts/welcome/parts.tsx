import { type ReactNode, useEffect, useId, useRef } from 'react';
import { cx } from '#/client/kit/index.ts';
import { focusStep, useStore } from '#/services/lib/index.ts';
import type { Flow, Host, WelcomeState } from './flow.ts';

export interface StepProps {
  flow: Flow;
  host: Host;
}

export const useFlow = (flow: Flow): WelcomeState => useStore(flow, (state) => state);

interface StepLayoutProps {
  /** A small, left-aligned header that leaves room for the mascot at its right, for a long form. */
  compact?: boolean;
  /** A small line above the heading. */
  eyebrow?: string;
  heading: ReactNode;
  text?: ReactNode;
  /** Wraps the children in a form without native validation; the step shows its own errors. */
  onSubmit?(): unknown;
  /** The last child is pushed to the bottom, within reach of the thumb. */
  children: ReactNode;
}

/** The layout of a step: heading and text above its controls. */
export function StepLayout({ compact, eyebrow, heading, text, onSubmit, children }: StepLayoutProps) {
  const container = useRef<HTMLElement>(null);
  const headingId = useId();
  useEffect(() => {
    const step = container.current;
    // The previous step may have been scrolled, and focus was lost when it unmounted.
    step?.closest('[data-wumble]')?.scrollIntoView({ block: 'start' });
    focusStep(step);
  }, []);
  const bodyClassName = cx('flex grow flex-col *:last:mt-auto', compact ? 'gap-3' : 'gap-4');
  return (
    <section
      ref={container}
      aria-labelledby={headingId}
      className="wumble-step flex grow flex-col transition duration-250 ease-out starting:translate-y-2 starting:opacity-0"
    >
      <header
        className={cx('grid wrap-anywhere', compact ? 'mr-18 mb-3 gap-0.5' : 'mx-auto mb-5 max-w-90 gap-1.5 text-center text-balance')}
      >
        {eyebrow && <p className="text-sm font-bold text-amber">{eyebrow}</p>}
        <h2 id={headingId} className={cx('font-extrabold text-white', compact ? 'text-xl' : 'text-2xl')}>
          {heading}
        </h2>
        {text && <p className={cx('text-soft', compact && 'text-sm')}>{text}</p>}
      </header>
      {onSubmit ? (
        <form
          noValidate
          onSubmit={(event) => {
            event.preventDefault();
            onSubmit();
          }}
          className={bodyClassName}
        >
          {children}
        </form>
      ) : (
        <div className={bodyClassName}>{children}</div>
      )}
    </section>
  );
}
