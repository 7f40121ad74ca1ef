import { X } from 'lucide-react';
import { IconButton } from '#/client/kit/index.ts';
import { focusStep } from '#/services/lib/index.ts';

interface ViewHeaderProps {
  heading: string;
  text?: string;
  /** Omit it for a view that cannot be skipped. */
  onClose?(): void;
}

/** A view's heading and close button. Takes focus on mount, since focus was lost when the previous view unmounted. */
export function ViewHeader({ heading, text, onClose }: ViewHeaderProps) {
  return (
    <header className="mb-5 flex items-start gap-3">
      <div className="min-w-0 flex-1">
        <h3 ref={focusStep} className="text-xl font-extrabold text-white">
          {heading}
        </h3>
        {text && <p className="mt-0.5 text-sm text-muted">{text}</p>}
      </div>
      {onClose && <IconButton label="Close" icon={X} variant="faint" onClick={onClose} className="-mt-2 -mr-3" />}
    </header>
  );
}
