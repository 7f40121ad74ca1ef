/*
 * Shows a dialog with the public link of the app and help for installing it. The links are derived
 * from the address the app currently runs on; if that yields a private link as well, a warning and
 * a second, dimmed box appear. The install part reads the browser's saved install prompt from the
 * overlays store and offers a button if there is one, or written steps if not. Only the public
 * link can be copied or opened from here.
 */
import { ArrowUpRight, Share2, TriangleAlert, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { CopyButton } from '#/client/common/CopyButton.tsx';
import { Button, Dialog, IconButton, IconDisc } from '#/client/kit/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import { overlays } from '#/services/state/overlays.ts';
import { appLink, PUBLIC_MARKER } from './appLink.ts';

/** Shares a link to the app and explains how to install it. */
export default function ShareModal({ onClose }: { onClose(): void }) {
  // The origin is read on each render, so the result fits wherever the app is being served. An
  // empty privateLink hides both the warning and the private box.
  const { shareLink, privateLink } = appLink(window.location.origin);
  return (
    <Dialog
      id="pwa-share-modal-container"
      open
      onClose={onClose}
      title="Share PWA Super App"
      eyebrow={<IconDisc icon={Share2} variant="accent" className="mb-4" />}
    >
      <div className="flex flex-col gap-5 text-sm">
        <p className="-mt-2 text-muted">Generate correct preview links for friends</p>
        {privateLink && (
          <div className="flex gap-3 rounded-card bg-amber/12 p-4">
            <TriangleAlert aria-hidden size={18} className="shrink-0 text-amber" />
            <div>
              <p className="font-bold text-amber">Why friends see &quot;Page Not Found&quot;:</p>
              <p className="mt-1">
                You are currently previewing in your private <b className="text-white">Developer Mode</b>. Sharing the link directly from
                your browser's address bar will deny access to anyone else.
              </p>
            </div>
          </div>
        )}
        <LinkBox label="Shareable Public Link" badge="Everyone can view" link={shareLink} note="Full PWA support + offline ready">
          <CopyButton
            id="share-modal-copy-btn"
            variant="accent"
            fullWidth
            text={shareLink}
            success="Copied Public PWA Share Link! 📱✨"
            failure="Failed to copy link. Please select and copy manually."
          >
            Copy Link
          </CopyButton>
        </LinkBox>
        {privateLink && <LinkBox label="Your Private Dev URL" badge="🚫 Friends blocked" link={privateLink} note="DO NOT SHARE" isDimmed />}
        <InstallHelp />
        <div>
          <p className="font-bold text-white">Instructions for shared users:</p>
          <ul className="mt-1.5 list-disc space-y-1 pl-5 text-muted">
            <li>Friends can open the link in any mobile browser to test full KELUMI features.</li>
            <li>Installing via Chrome's &quot;Install App&quot; creates a standalone native WebAPK on the home screen.</li>
          </ul>
        </div>
        <footer className="flex flex-col items-center gap-3">
          <Button fullWidth onClick={() => window.open(shareLink, '_blank', 'noopener')}>
            Open Live App <ArrowUpRight aria-hidden size={18} />
          </Button>
          <span className="text-2xs font-bold tracking-widest text-muted">KELUMI PLATFORM HUB</span>
        </footer>
      </div>
      <IconButton id="share-modal-close-btn" label="Close" icon={X} variant="faint" onClick={onClose} className="absolute top-3 right-3" />
    </Dialog>
  );
}

/**
 * What one link box shows. The same box serves the public and the private link, and differs only
 * through these values.
 */
interface LinkBoxProps {
  label: string;
  badge: string;
  link: string;
  note: string;
  /**
   * Marks a link that should not be passed on: the box fades and the badge turns from green to
   * red.
   */
  isDimmed?: boolean;
  /**
   * Room for an action below the link. The public box puts its copy button here; the private one
   * leaves it empty, so it offers no copying.
   */
  children?: ReactNode;
}

/**
 * The label is both the visible heading and the accessible name of the section. A long link is cut
 * off on screen, but the copy button gets the full text separately.
 */
const LinkBox = ({ label, badge, link, note, isDimmed = false, children }: LinkBoxProps) => (
  <section aria-label={label}>
    <p className="mb-2 flex items-center justify-between gap-2 font-bold text-white">
      {label}
      <span className={`rounded-full px-2.5 py-1 text-2xs ${isDimmed ? 'bg-red/16 text-red-soft' : 'bg-green/16 text-green'}`}>
        {badge}
      </span>
    </p>
    <div className={`surface flex flex-col gap-3 p-4 ${isDimmed ? 'opacity-70' : ''}`}>
      <div className="min-w-0">
        <p className="truncate font-mono text-white">{link}</p>
        <p className="text-xs text-muted">{note}</p>
      </div>
      {children}
    </div>
  </section>
);

/**
 * Offers the browser's own install prompt when there is one. Browsers that never provide it, or
 * have not yet done so, get the manual steps, and the view switches by itself when the store
 * changes.
 */
function InstallHelp() {
  const prompt = useStore(overlays, ({ installPrompt }) => installPrompt);
  const install = async () => {
    try {
      // The prompt has to be shown before the choice is awaited, because userChoice settles only
      // once the user has answered. Browsers also expect this call to follow a user action, which
      // is why it runs from the button's click.
      await prompt?.prompt();
      const choice = await prompt?.userChoice;
      // Only an accepted prompt is announced. A dismissed one needs no message, since the user has
      // just made that choice.
      if (choice?.outcome === 'accepted') notify('Installing KELUMI App Full Screen... 🚀', 'success');
    } catch (error) {
      // A failed prompt is only logged. The section does not change, because what it shows depends
      // solely on whether a prompt is stored.
      console.error('Install prompt error:', error);
    }
  };
  // The "Ready" badge and the install button depend on the same value, so they appear and
  // disappear together.
  return (
    <section className="surface p-4">
      <p className="flex items-center justify-between gap-2 font-bold text-white">
        📱 Full Screen App (No Chrome Search Bar)
        {prompt && <span className="rounded-full bg-green/16 px-2.5 py-1 text-2xs text-green">Ready</span>}
      </p>
      {prompt ? (
        <Button variant="accent" fullWidth onClick={install} className="mt-3">
          📲 Install KELUMI Standalone App
        </Button>
      ) : (
        <>
          <p className="mt-2">To open KELUMI in true full screen without the Chrome search bar:</p>
          <ol className="mt-2 list-decimal space-y-1 pl-5">
            <li>
              Open Chrome menu <b className="text-white">(3 dots ⋮ top right)</b>
            </li>
            <li>
              Tap <b className="text-white">&quot;Install app&quot;</b> (or <b className="text-white">&quot;Add to Home screen&quot;</b>)
            </li>
            <li>
              Confirm <b className="text-white">&quot;Install&quot;</b> when prompted
            </li>
          </ol>
          <p className="mt-3 text-xs text-muted">
            💡 Note: Make sure to open the <b className="text-soft">public preview link{PUBLIC_MARKER && ` (${PUBLIC_MARKER})`}</b> in
            standard Chrome browser, then tap &quot;Install app&quot; to generate a full-screen WebAPK.
          </p>
        </>
      )}
    </section>
  );
}
