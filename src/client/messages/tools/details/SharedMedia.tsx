import { ChevronRight, Download, FileAudio, FileVideo, Mic, Share2 } from 'lucide-react';
import { type Ref, useState } from 'react';
import { LoadMore } from '#/client/common/LoadMore.tsx';
import { Button, FullScreen, MediaThumb } from '#/client/kit/index.ts';
import { notify, truncate } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { downloadMedia, isPrivateUrl, shareMedia } from '../mediaFiles.ts';
import type { GalleryItem } from './galleryItems.ts';

interface SharedMediaProps {
  items: GalleryItem[];
  /** Loads older messages, which may have more. */
  loadEarlier?(): Promise<void>;
  /** A grid of all items instead of a strip. */
  isExpanded: boolean;
  onToggle(): void;
  ref: Ref<HTMLElement>;
}

export function SharedMedia({ items, loadEarlier, isExpanded, onToggle, ref }: SharedMediaProps) {
  const [previewed, setPreviewed] = useState<GalleryItem>();
  const [isPreviewOpen, setPreviewOpen] = useState(false);
  return (
    <section ref={ref} className="surface relative overflow-hidden">
      <button
        type="button"
        aria-expanded={isExpanded}
        onClick={onToggle}
        className="group flex h-13 w-full items-center gap-1.5 pr-2.5 pl-4 -outline-offset-2!"
      >
        <span className="flex-1 text-left font-semibold text-white">Media, links, and docs</span>
        <span className="text-sm text-muted tabular-nums">
          {items.length}
          {loadEarlier && '+'}
        </span>
        <ChevronRight aria-hidden size={18} className="text-muted transition-transform group-aria-expanded:rotate-90" />
      </button>
      {items.length === 0 ? (
        <p className="px-4 pb-4 text-sm text-muted">Photos, videos and voice notes from this chat appear here.</p>
      ) : (
        <div className={isExpanded ? 'grid grid-cols-3 gap-2 px-4 pb-4' : 'scroll-row gap-2 px-4 pb-4 *:w-20'}>
          {items.map((item) => (
            <button
              key={item.id}
              type="button"
              aria-label={item.title}
              onClick={() => {
                triggerHaptic();
                setPreviewed(item);
                setPreviewOpen(true);
              }}
              className="grid aspect-square shrink-0 overflow-hidden rounded-card bg-raised -outline-offset-2!"
            >
              {item.type === 'audio' ? (
                <span className="grid place-content-center justify-items-center gap-1 text-xs tabular-nums">
                  <Mic aria-hidden size={22} className="text-amber" />
                  {item.duration}
                </span>
              ) : (
                <MediaThumb src={item.url} kind={item.type} className="size-full" />
              )}
            </button>
          ))}
        </div>
      )}
      {isExpanded && loadEarlier && (
        <LoadMore at="bottom" what="earlier messages" startLabel="Search earlier messages" load={loadEarlier} />
      )}
      {previewed && <ItemPreview item={previewed} isOpen={isPreviewOpen} onClose={() => setPreviewOpen(false)} />}
    </section>
  );
}

function ItemPreview({ item, isOpen, onClose }: { item: GalleryItem; isOpen: boolean; onClose(): void }) {
  const source = { url: item.url, kind: item.type, stem: truncate(item.title, 80) };
  const FileIcon = item.type === 'video' ? FileVideo : FileAudio;
  const download = () => {
    triggerHaptic();
    downloadMedia(source, () => notify(`Downloading ${source.stem}... 📥`));
  };
  const share = () => {
    triggerHaptic();
    shareMedia(source, () => notify('Media link copied to clipboard! 📋'));
  };
  return (
    <FullScreen
      open={isOpen}
      onClose={onClose}
      title={item.title.length > 28 ? `${truncate(item.title, 25)}...` : item.title}
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button variant="accent" icon={Download} onClick={download}>
            Download File
          </Button>
          <Button icon={Share2} onClick={share}>
            {isPrivateUrl(item.url) ? 'Share File' : 'Share Link'}
          </Button>
        </div>
      }
    >
      <div className="flex h-full flex-col items-center gap-4">
        <p className="text-sm text-muted">{item.date}</p>
        <div className="flex min-h-0 w-full flex-1 items-center justify-center">
          {item.type === 'image' ? (
            <img src={item.url} alt={item.title} className="max-h-full rounded-media object-contain" />
          ) : (
            <div className="flex w-64 flex-col items-center gap-1 rounded-media bg-card p-8 text-center">
              <FileIcon aria-hidden size={48} strokeWidth={1.5} className="mb-3 text-amber" />
              <p className="text-xs font-bold tracking-widest text-amber">{item.fileType}</p>
              <p dir="auto" className="line-clamp-3 font-bold text-white">
                {item.title}
              </p>
              <p className="text-sm text-muted">Shared in Chat</p>
            </div>
          )}
        </div>
      </div>
    </FullScreen>
  );
}
