import { X } from 'lucide-react';
import { IconButton } from '#/client/kit/index.ts';

interface ViewHeaderProps {
  heading: string;
  text?: string;
  onClose(): void;
}

/** Names a view of the sheet and leads back to its list. */
export function ViewHeader({ heading, text, onClose }: ViewHeaderProps) {
  return (
    <header className="mb-5 flex items-start gap-3">
      <div className="min-w-0 flex-1">
        <h3 className="text-xl font-extrabold text-white">{heading}</h3>
        {text && <p className="mt-0.5 text-sm text-muted">{text}</p>}
      </div>
      <IconButton label="Close" icon={X} look="faint" onClick={onClose} className="-mt-2 -mr-3" />
    </header>
  );
}
