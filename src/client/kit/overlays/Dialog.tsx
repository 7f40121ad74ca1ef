import { Dialog as Base } from '@base-ui/react/dialog';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { cx } from '../helpers/cx.ts';
import { contained, type OverlayProps, overlayRoot, useLayer } from './layers.ts';

const SIZES = {
  medium: { viewport: 'p-6', card: 'max-w-90' },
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
  children?: ReactNode;
  /** Buttons of equal width. Put the safe choice first. */
  actions?: ReactNode;
}

/** A centred modal card, for a confirmation or a form. */
export function Dialog(props: DialogProps) {
  const { open, onClose, title, id, titleId, eyebrow, closeLabel, alert, size = 'medium', children, actions } = props;
  const onOpenChange = useLayer(props);
  return (
    <Base.Root open={open} onOpenChange={onOpenChange}>
      <Base.Portal container={overlayRoot()} {...contained}>
        <div {...contained} className="contents">
          <Base.Backdrop
            forceRender
            id={id && `${id}-backdrop`}
            className="fixed inset-0 z-50 bg-black/70 transition-opacity duration-200 data-ending-style:opacity-0 starting:opacity-0"
          />
          <Base.Viewport className={cx('fixed inset-0 z-50 grid place-items-center overflow-y-auto', SIZES[size].viewport)}>
            <Base.Popup
              {...(alert && { role: 'alertdialog' })}
              id={id}
              className={cx(
                'relative w-full rounded-sheet bg-card p-6 text-soft shadow-[0_24px_80px_rgb(0_0_0/0.6)] ring-1 ring-hairline outline-none transition duration-250 ease-spring data-ending-style:scale-95 data-ending-style:opacity-0 data-ending-style:duration-150 starting:scale-92 starting:opacity-0',
                SIZES[size].card,
              )}
            >
              {eyebrow}
              <Base.Title id={titleId} className="text-xl font-extrabold text-white">
                {title}
              </Base.Title>
              {children && <div className="mt-2">{children}</div>}
              {actions && <div className="mt-6 flex gap-3 *:flex-1">{actions}</div>}
              {/* Last in the DOM, so that initial focus goes to the content. */}
              {closeLabel && (
                <IconButton
                  label={closeLabel}
                  icon={X}
                  variant="faint"
                  disabled={props.closeDisabled}
                  onClick={onClose}
                  className="absolute top-3 right-3"
                />
              )}
            </Base.Popup>
          </Base.Viewport>
        </div>
      </Base.Portal>
    </Base.Root>
  );
}
