/*
 * Previews an attached photo or video in a sheet and hands closing, replacing and deleting back to
 * the parent, which also decides whether the sheet is open.
 */
import { Button, Sheet, useManagedVideo } from '#/client/kit/index.ts';

interface AttachmentSheetProps {
  open: boolean;
  onClose(): void;
  url: string | undefined;
  isVideo: boolean;
  onReplace(): void;
  onDelete(): void;
}

/** A large preview of the attachment. */
export function AttachmentSheet({ open, onClose, url, isVideo, onReplace, onDelete }: AttachmentSheetProps) {
  const mediaClass = 'mx-auto max-h-[50dvh] max-w-full rounded-media bg-card';
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={isVideo ? 'Attached Video' : 'Attached Photo'}
      closeLabel="Close"
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button onClick={onReplace}>Replace</Button>
          <Button variant="danger" onClick={onDelete}>
            Delete
          </Button>
        </div>
      }
    >
      {isVideo ? <AttachedVideo url={url} className={mediaClass} /> : <img src={url} alt="Attachment" className={mediaClass} />}
    </Sheet>
  );
}

/**
 * A component of its own, because a hook cannot be called conditionally: this way the video hook
 * runs only when the attachment is a video.
 */
function AttachedVideo({ url, className }: { url: string | undefined; className: string }) {
  // Asks for playback with sound at once; the native controls let the viewer pause or mute it.
  const video = useManagedVideo({ src: url, playing: true, muted: false });
  return <video ref={video} controls className={className} />;
}
