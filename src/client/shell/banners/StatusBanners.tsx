import { ArrowUp, CircleAlert, CircleCheck, WifiOff, X } from 'lucide-react';
import { useState } from 'react';
import { Avatar, Banner, Button, IconButton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { goToPost } from '#/services/state/navigation.ts';
import { openUploadWizard, overlays } from '#/services/state/overlays.ts';
import { closeFeedNotice, closeUploadStatus, type FeedNotice, publishing } from '#/services/state/publishing.ts';
import { useConnectivity } from './useConnectivity.ts';

function viewPost({ onView, targetPostId }: FeedNotice): void {
  if (onView) onView();
  else if (targetPostId) goToPost(targetPostId);
  closeFeedNotice();
}

/** Announces a new post and links to it. */
function FeedNoticeCard({ notice }: { notice: FeedNotice }) {
  return (
    <Banner
      icon={ArrowUp}
      position="top"
      className="relative"
      title={notice.message}
      action={<IconButton label="Dismiss" icon={X} iconSize={18} variant="faint" onClick={closeFeedNotice} className="relative" />}
    >
      <button
        type="button"
        onClick={() => viewPost(notice)}
        className="flex items-center gap-2 after:absolute after:inset-0 after:rounded-media"
      >
        <span className="flex -space-x-1.5">
          {notice.avatars.map((avatar, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same avatar may appear twice
            <Avatar key={index} src={avatar} size={18} className="ring-2 ring-raised" />
          ))}
        </span>
        Tap to view
        <span className="font-bold text-amber">View</span>
      </button>
    </Banner>
  );
}

/** Stays until the user closes it or opens the wizard, which still has the post. */
function FailedUpload() {
  const [isClosed, setClosed] = useState(false);
  if (isClosed) return null;
  return (
    <Banner
      icon={CircleAlert}
      variant="danger"
      position="top"
      title="Upload failed"
      action={
        <Button size="small" onClick={() => openUploadWizard()}>
          Open
        </Button>
      }
      onClose={() => setClosed(true)}
    >
      Your post is still here.
    </Banner>
  );
}

/** What became of the user's own posts and uploads. */
export function StatusBanners() {
  const { feedNotice, uploadStatus } = useStore(publishing, (state) => state);
  const isWizardHeld = useStore(overlays, (state) => state.isWizardHeld);
  return (
    <div className="grid gap-2 *:pointer-events-auto empty:hidden">
      {isWizardHeld && <FailedUpload />}
      {feedNotice && <FeedNoticeCard notice={feedNotice} />}
      {uploadStatus && (
        <Banner
          icon={CircleCheck}
          variant="success"
          title={uploadStatus}
          action={<IconButton label="Dismiss upload status" icon={X} iconSize={18} variant="faint" onClick={closeUploadStatus} />}
          position="top"
        />
      )}
    </div>
  );
}

export function OfflineBanner() {
  const { isOffline, dismiss } = useConnectivity();
  return isOffline && <Banner icon={WifiOff} variant="danger" position="bottom" title="You are offline" onClose={dismiss} />;
}
