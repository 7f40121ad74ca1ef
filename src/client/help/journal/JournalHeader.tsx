/*
 * Renders the bar at the top of the journal in one of two forms, chosen by whether `onOpenListing`
 * is given. With it, the bar stays in view while scrolling, the logo opens the listing in place
 * and a close button is shown. Without it, the logo is an ordinary link, and links to the app and
 * the main site take the place of the button.
 */
import { X } from 'lucide-react';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { cx, ExternalLink, IconButton } from '#/client/kit/index.ts';
import { JournalLink } from './JournalLink.tsx';

const env = import.meta.env;
/**
 * An empty variable counts as unset because of `||`, and the page's own origin is used. The header
 * shows this address without its scheme and one trailing slash.
 */
const siteOrigin = (): string => env.VITE_SITE_ORIGIN || window.location.origin;
const appOrigin = (): string => env.VITE_APP_ORIGIN || window.location.origin;

interface JournalHeaderProps {
  /** Opens the listing in place, inside the app. */
  onOpenListing?(): void;
  /**
   * Has an effect only together with `onOpenListing`, because the other form of the header has no
   * close button.
   */
  onClose?(): void;
}

export function JournalHeader({ onOpenListing, onClose }: JournalHeaderProps) {
  return (
    <header
      className={cx(
        'relative z-10 border-b border-hairline pt-[env(safe-area-inset-top)]',
        onOpenListing && 'sticky top-0 bg-ground/90 backdrop-blur-md',
      )}
    >
      <div className="mx-auto flex max-w-300 flex-wrap items-center gap-x-6 px-5 py-1.5">
        <JournalLink
          onOpen={onOpenListing}
          className="mr-auto flex min-h-11 items-center gap-2.5 text-sm font-extrabold tracking-[0.12em] text-white"
        >
          <KELUMILogo size={28} alt="Kelumi" />
          <span>
            KELUMI <span className="text-orange">JOURNAL</span>
          </span>
        </JournalLink>
        {onOpenListing ? (
          <IconButton label="Close Editorial" icon={X} onClick={onClose} className="-mr-2.5" />
        ) : (
          <>
            <a href={appOrigin()} className="accent touch-target order-1 flex h-9 items-center rounded-full px-4 text-sm font-bold">
              Open Kelumi
            </a>
            <nav
              aria-label="Kelumi"
              className="flex w-full items-center gap-6 text-sm font-semibold text-soft @max-2xl:order-2 @2xl:w-auto"
            >
              <JournalLink className="py-3 hover:text-white">Journal</JournalLink>
              <ExternalLink href={siteOrigin()} className="py-3 hover:text-white">
                {siteOrigin().replace(/^https?:\/\/|\/$/g, '')}
              </ExternalLink>
            </nav>
          </>
        )}
      </div>
    </header>
  );
}
