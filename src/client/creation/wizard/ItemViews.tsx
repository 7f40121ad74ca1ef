/*
 * Renders a chosen photo or video in two sizes: large, as the preview, and small, as a thumbnail
 * that can be a button in a row. The preview falls back to the poster or an icon with a message
 * when a video fails to play or turns out to have sound only. That failure is state of the mounted
 * video preview alone; the thumbnails depend only on their props.
 */
import { Video } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { centreInRow, cx, MediaThumb, useManagedVideo } from '#/client/kit/index.ts';
import { isSoundOnly } from '#/services/lib/index.ts';
import type { WizardMediaItem } from './selection.ts';

const FILL = 'absolute inset-0 size-full';

interface ItemPreviewProps {
  item: WizardMediaItem;
  /** A CSS filter list. */
  filter?: string;
}

/** Fills its positioned parent with the whole photo or the playing video, over a blurred copy. */
export function ItemPreview({ item, filter }: ItemPreviewProps) {
  // A video without a poster has no still, so the blurred backdrop is left out.
  const still = item.type === 'image' ? item.url : item.posterUrl;
  return (
    <>
      {still && <img src={still} alt="" className={cx(FILL, 'scale-125 object-cover opacity-40 blur-2xl')} />}
      {item.type === 'video' ? (
        <VideoPreview key={item.url} item={item} filter={filter} />
      ) : (
        <img src={item.url} alt="Selected" draggable={false} style={{ filter }} className={cx(FILL, 'object-contain')} />
      )}
    </>
  );
}

/**
 * The parent keys this by URL, so choosing another video mounts it afresh and a failure does not
 * carry over to the next item.
 */
function VideoPreview({ item: { url, posterUrl }, filter }: ItemPreviewProps) {
  const [hasFailed, setFailed] = useState(false);
  const video = useManagedVideo({ src: hasFailed ? undefined : url, playing: true, muted: true });
  if (hasFailed) {
    return (
      <div className={cx(FILL, 'grid place-content-center justify-items-center gap-1 p-6 text-center')}>
        {posterUrl ? (
          <img src={posterUrl} alt="" style={{ filter }} className="mb-2 max-h-40 rounded-card" />
        ) : (
          <Video aria-hidden size={36} className="mb-2 text-amber" />
        )}
        <p className="font-bold text-white">Video selected</p>
        <p className="text-sm text-soft">
          {posterUrl ? 'Your video is ready to continue.' : 'This browser cannot play it, so it cannot be the first item of a post.'}
        </p>
      </div>
    );
  }
  // Some files play their sound without an error and show no picture. That can only be noticed
  // during playback, so it is checked on each time update as well as in onError.
  return (
    <video
      ref={video}
      loop
      poster={posterUrl}
      aria-label="Selected video"
      onError={() => setFailed(true)}
      onTimeUpdate={({ currentTarget }) => setFailed(isSoundOnly(currentTarget))}
      style={{ filter }}
      className={cx(FILL, 'object-contain')}
    />
  );
}

export function ItemThumb({ item, className }: { item: WizardMediaItem; className: string }) {
  // With a poster, even a video is shown as an image; without one, the item's own file is shown as
  // its own type.
  return <MediaThumb src={item.posterUrl ?? item.url} kind={item.posterUrl ? 'image' : item.type} className={className} />;
}

/** A small label on a thumbnail. `className` positions it. */
export function ThumbLabel({ children, className }: { children: ReactNode; className: string }) {
  return (
    <span className={cx('absolute rounded-full bg-black/70 px-1.5 text-2xs font-bold text-white tabular-nums', className)}>{children}</span>
  );
}

interface ItemButtonProps {
  item: WizardMediaItem;
  /**
   * Counts from 0, while the spoken label counts from 1: index 0 is read as "Item 1".
   */
  index: number;
  isActive: boolean;
  onClick(): void;
  /** The thumbnail's size. */
  className: string;
  children?: ReactNode;
}

export function ItemButton({ item, index, isActive, onClick, className, children }: ItemButtonProps) {
  // React calls the ref when the button becomes active, not on each render, because centreInRow is
  // the same function every time. The button is `relative`, so a ThumbLabel among its children is
  // positioned against it.
  return (
    <button
      ref={isActive ? centreInRow : undefined}
      type="button"
      aria-label={`Item ${index + 1}`}
      aria-pressed={isActive}
      onClick={onClick}
      className={cx('relative block shrink-0 rounded-card ring-2 transition', isActive ? 'ring-amber' : 'ring-transparent')}
    >
      <ItemThumb item={item} className={cx('rounded-card', className)} />
      {children}
    </button>
  );
}
