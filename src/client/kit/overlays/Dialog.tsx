import { Dialog as Base } from '@base-ui/react/dialog';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { cx } from '../helpers/cx.ts';
import { contained, type OverlayProps, overlayRoot, useLayer } from './layers.ts';

const SIZES = {
  medium: { viewport: 'p-6 large-text:px-3', card: 'max-w-90' },
  /** For longer forms and documents: nearly the width of the app's column. */
  wide: { viewport: 'px-3 py-6', card: 'max-w-114' },
};

interface DialogProps extends OverlayProps {
  title: string;
  /** Element id of the card; the backdrop gets the same id plus "-backdrop". */
  id?: string;
  titleId?: string;
  /** An icon or a short line above the title. */
  eyebrow?: ReactNode;
  /** Accessible name of the close button. Omit it for no button. */
  closeLabel?: string;
  /** Disables the close button, for example while a payment is in flight. */
  closeDisabled?: boolean;
  /** Uses the "alertdialog" role, for confirming a destructive action. */
  alert?: boolean;
  /** The width. Defaults to "medium". */
  size?: keyof typeof SIZES;
  /** Ignores clicks on the backdrop; Escape still closes. */
  disablePointerDismissal?: boolean;
  /** Pinned below the title while the content scrolls. Needs `footer`. */
  header?: ReactNode;
  children?: ReactNode;
  /** Buttons of equal width. Put the safe choice first. */
  actions?: ReactNode;
  /** Replaces `actions`: pinned to the bottom while the content scrolls inside the card. */
  footer?: ReactNode;
}

/** A centred modal card, for a confirmation or a form. */
export function Dialog(props: DialogProps) {
  const { open, onClose, title, id, titleId, eyebrow, closeLabel, alert, size = 'medium', header, children, actions, footer } = props;
  const onOpenChange = useLayer(props);
  return (
    <Base.Root open={open} onOpenChange={onOpenChange} disablePointerDismissal={props.disablePointerDismissal}>
      <Base.Portal container={overlayRoot()} {...contained}>
        <div {...contained} className="contents">
          <Base.Backdrop
            forceRender
            id={id && `${id}-backdrop`}
            className="fixed inset-0 z-50 bg-black/70 transition-opacity duration-200 data-ending-style:opacity-0 starting:opacity-0"
          />
          <Base.Viewport className={cx('fixed inset-0 z-50 grid grid-cols-1 place-items-center overflow-y-auto', SIZES[size].viewport)}>
            <Base.Popup
              {...(alert && { role: 'alertdialog' })}
              id={id}
              className={cx(
                'relative w-full rounded-sheet bg-card p-6 text-soft shadow-[0_24px_80px_rgb(0_0_0/0.6)] ring-1 ring-hairline outline-none transition duration-250 ease-spring data-ending-style:scale-95 data-ending-style:opacity-0 data-ending-style:duration-150 starting:scale-92 starting:opacity-0',
                SIZES[size].card,
                Boolean(footer) && 'flex max-h-[min(92dvh,100dvh-3rem)] flex-col',
              )}
            >
              {eyebrow}
              <Base.Title id={titleId} className={cx('text-xl font-extrabold text-white', closeLabel && !eyebrow && 'pr-8')}>
                {title}
              </Base.Title>
              {header && <div className="mt-3">{header}</div>}
              {children && (
                <div className={cx('mt-2', Boolean(footer) && '-mx-6 min-h-0 flex-1 overflow-y-auto overscroll-contain px-6 pt-1 pb-4')}>
                  {children}
                </div>
              )}
              {actions && <div className="mt-6 flex flex-wrap gap-3 *:flex-1">{actions}</div>}
              {footer && <div className="-mx-6 -mb-6 border-t border-hairline px-4 py-3">{footer}</div>}
              {/* Last in the DOM, so that initial focus goes to the content. */}
              {closeLabel && (
                <IconButton
                  label={closeLabel}
                  icon={X}
                  variant="faint"
                  disabled={props.closeDisabled}
                  onClick={onClose}
                  className={cx('absolute right-3', eyebrow ? 'top-3' : 'top-4')}
                />
              )}
            </Base.Popup>
          </Base.Viewport>
        </div>
      </Base.Portal>
    </Base.Root>
  );
}
