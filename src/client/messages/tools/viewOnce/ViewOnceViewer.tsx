/*
 * Shows a view-once photo or video full screen under a tilted watermark, and covers it with a
 * black panel when the capture guards ask for it. The guards run from mount to unmount and drive
 * `isCovered`. Closing goes through `complete`, which reports the media as seen before it closes
 * the viewer.
 */
import { ShieldAlert } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { VideoFailure } from '#/client/feed/index.ts';
import { FullScreen } from '#/client/kit/index.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { formatHandle } from '#/services/lib/index.ts';
import type { ChatMessage } from '../../chatMessage.ts';
import { startCaptureGuards } from './captureGuards.ts';

const WATERMARK = `${formatHandle(DEMO_ACCOUNT.username)} • KELUMI`;
const WATERMARK_ROWS = [1, 2, 3, 4, 5, 6];
/**
 * The media takes no pointer events, so a long press or right click lands on the wrapper, which
 * suppresses the menu.
 */
const MEDIA = 'pointer-events-none max-h-[75dvh] max-w-full rounded-media object-contain';

interface ViewOnceViewerProps {
  message: ChatMessage;
  onComplete(): void;
  onClose(): void;
}

/** Mount it while open. Every way out counts as having seen the media. */
export default function ViewOnceViewer({ message, onComplete, onClose }: ViewOnceViewerProps) {
  // The default applies only if the message has no text of its own. Each row then shows the same
  // mark twice.
  const { url, mediaType, watermarkText = WATERMARK } = message;
  const [isCovered, setCovered] = useState(false);
  // A ref and not state, because a second close can come before the next render and must already
  // see the change.
  const isComplete = useRef(false);
  const video = useRef<HTMLVideoElement>(null);

  // `onComplete` runs at most once, while `onClose` runs on every call.
  const complete = () => {
    if (!isComplete.current) onComplete();
    isComplete.current = true;
    onClose();
  };
  // The effect returns the guards' cleanup, so the listeners and the print style go away with the
  // viewer.
  useEffect(() => startCaptureGuards(setCovered), []);

  return (
    <FullScreen open back onClose={complete} title={mediaType === 'video' ? 'View once video' : 'View once photo'}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only suppresses the browser's menu */}
      <div
        onContextMenu={(event) => event.preventDefault()}
        className="relative grid h-full place-items-center overflow-hidden select-none [-webkit-touch-callout:none]"
      >
        {mediaType === 'video' ? (
          <>
            <video ref={video} src={url} autoPlay playsInline className={MEDIA} />
            <VideoFailure video={video} />
          </>
        ) : (
          <img src={url} alt="View once" draggable={false} className={MEDIA} />
        )}
        <div
          aria-hidden
          className="absolute inset-0 flex -rotate-18 flex-col items-center justify-around text-xs font-bold tracking-widest whitespace-nowrap text-white uppercase opacity-30"
        >
          {WATERMARK_ROWS.map((row) => (
            <span key={row}>
              {watermarkText} • {WATERMARK}
            </span>
          ))}
        </div>
        {isCovered && (
          <div className="absolute inset-0 grid place-content-center justify-items-center gap-3 rounded-media bg-black font-bold text-white">
            <ShieldAlert aria-hidden size={36} className="text-amber" />
            Capture protected
          </div>
        )}
      </div>
    </FullScreen>
  );
}
