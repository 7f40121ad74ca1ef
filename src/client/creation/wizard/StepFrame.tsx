/*
 * Lays out one wizard step as a full-height column in which only the middle part scrolls. The step
 * supplies the title, buttons and content, and may pass drag and drop handlers, which are spread
 * onto the section so that the whole step takes the drop.
 */
import { ChevronLeft, X } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { IconButton } from '#/client/kit/index.ts';
import { focusStep } from '#/services/lib/index.ts';

interface StepFrameProps extends Pick<ComponentProps<'section'>, 'onDragOver' | 'onDrop' | 'children'> {
  title: string;
  /** The button at the start of the header. */
  exit: 'Close' | 'Back';
  onExit(): void;
  /**
   * Sits in the header's last column. That column keeps its width when there is no action, so the
   * title stays centred.
   */
  action?: ReactNode;
  footer: ReactNode;
}

/** The layout of every step: a header, content that scrolls, and a pinned footer. */
export function StepFrame({ title, exit, onExit, action, footer, children, ...section }: StepFrameProps) {
  return (
    <section {...section} className="flex h-full flex-col transition duration-200 starting:translate-x-2.5 starting:opacity-0">
      <header className="grid shrink-0 grid-cols-[2.75rem_1fr_2.75rem] items-center px-3 pt-[calc(env(safe-area-inset-top)+0.5rem)] pb-1">
        <IconButton label={exit} icon={exit === 'Back' ? ChevronLeft : X} onClick={onExit} />
        <h2 ref={focusStep} className="text-center text-lg font-extrabold text-white">
          {title}
        </h2>
        {action}
      </header>
      <div className="flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto overscroll-contain px-4 pt-1 pb-3">{children}</div>
      <footer className="grid shrink-0 gap-3 border-t border-hairline px-4 pt-3 pb-[calc(env(safe-area-inset-bottom)+0.75rem)]">
        {footer}
      </footer>
    </section>
  );
}
