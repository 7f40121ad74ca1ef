import { Dialog as Base } from '@base-ui/react/dialog';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { contained, overlayRoot, useLayer } from './layers.ts';

interface DialogProps {
  open: boolean;
  /** The wish to close it: by Escape or a press beside it. */
  onClose(): void;
  title: string;
  /** Of the card; what lies behind it gets the same with "-backdrop". */
  id?: string;
  titleId?: string;
  /** A sign or a small line above the title. */
  above?: ReactNode;
  /** Names the cross in the corner; without it there is none. */
  closeLabel?: string;
  /** Asks before something that cannot simply be undone. */
  alert?: boolean;
  children?: ReactNode;
  /** Buttons, the safe way out first. They share the row. */
  actions?: ReactNode;
}

/** A small card in the middle of the screen, for a question or a short form. */
export function Dialog({ open, onClose, title, id, titleId, above, closeLabel, alert, children, actions }: DialogProps) {
  const onOpenChange = useLayer(open, onClose);
  return (
    <Base.Root open={open} onOpenChange={onOpenChange}>
      <Base.Portal container={overlayRoot()} {...contained}>
        <div {...contained} className="contents">
          <Base.Backdrop
            forceRender
            id={id && `${id}-backdrop`}
            className="fixed inset-0 z-50 bg-black/70 transition-opacity duration-200 data-ending-style:opacity-0 starting:opacity-0"
          />
          <Base.Viewport className="fixed inset-0 z-50 grid place-items-center overflow-y-auto p-6">
            <Base.Popup
              {...(alert && { role: 'alertdialog' })}
              id={id}
              className="relative w-full max-w-90 rounded-sheet bg-card p-6 text-soft shadow-[0_24px_80px_rgb(0_0_0/0.6)] ring-1 ring-hairline outline-none transition duration-250 ease-spring data-ending-style:scale-95 data-ending-style:opacity-0 data-ending-style:duration-150 starting:scale-92 starting:opacity-0"
            >
              {above}
              <Base.Title id={titleId} className="text-xl font-extrabold text-white">
                {title}
              </Base.Title>
              {children && <div className="mt-2">{children}</div>}
              {actions && <div className="mt-6 flex gap-3 *:flex-1">{actions}</div>}
              {/* Last, so that the focus begins at what the dialog is about. */}
              {closeLabel && (
                <IconButton label={closeLabel} icon={X} variant="faint" onClick={onClose} className="absolute top-3 right-3" />
              )}
            </Base.Popup>
          </Base.Viewport>
        </div>
      </Base.Portal>
    </Base.Root>
  );
}
