/*
 * Puts the journal in a full-screen layer with in-place navigation; the layer and the journal's
 * own close button share one `onClose`.
 */
import { FullScreen } from '#/client/kit/index.ts';
import { BlogSite } from './BlogSite.tsx';
import { tipComment } from './tipComment.ts';

interface JournalOverlayProps {
  open: boolean;
  onClose(): void;
}

/** The journal inside the app. */
export default function JournalOverlay({ open, onClose }: JournalOverlayProps) {
  return (
    <FullScreen bare open={open} onClose={onClose} title="Kelumi Editorial">
      <BlogSite embedded onClose={onClose} onTipComment={tipComment} />
    </FullScreen>
  );
}
