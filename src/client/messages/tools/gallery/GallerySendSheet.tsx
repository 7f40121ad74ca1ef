import { ArrowUp, ImagePlus, Pencil, Plus } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { Button, cx, Field, fileKind, IconButton, MediaThumb, pickFiles, Sheet, useLast, useObjectUrl } from '#/client/kit/index.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { canOpenVideo, UnplayableVideo } from '#/services/device/canOpenVideo.ts';
import { formatDuration, notify } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import type { ChatToolsProps, IsSent } from '../types.ts';
import { useMediaDuration } from '../useMediaDuration.ts';
import { ViewOnceToggle } from '../ViewOnceToggle.tsx';
import { HdToggle } from './HdToggle.tsx';
import { type EditorResult, MediaSendEditor } from './MediaSendEditor.tsx';

const CHOOSER_DELAY_MS = 150;

interface GalleryItem {
  id: string;
  type: 'image' | 'video';
  file: File;
}

const itemOf = (file: File, index: number): GalleryItem => ({
  id: `media_${Date.now()}_${index}_${Math.random().toString(36).slice(2, 6)}`,
  type: fileKind(file) === 'video' ? 'video' : 'image',
  file,
});

const items = (count: number) => (count > 1 ? 'items' : 'item');

interface GallerySendSheetProps extends Pick<ChatToolsProps, 'isPersistent' | 'onClose' | 'onSendMedia' | 'onSendDisappearingMedia'> {
  isOpen: boolean;
  recipientName: string;
}

export default function GallerySendSheet(props: GallerySendSheetProps) {
  const { isOpen, isPersistent, recipientName, onClose, onSendMedia, onSendDisappearingMedia } = props;
  const [loaded, setLoaded] = useState<GalleryItem[]>([]);
  const [selectedIds, setSelectedIds] = useState<string[]>([]);
  const [caption, setCaption] = useState('');
  const [viewOnce, setViewOnce] = useState(false);
  const [edited, setEdited] = useState<GalleryItem | null>(null);
  const lastEdited = useLast(edited);
  const chosen = loaded.filter(({ id }) => selectedIds.includes(id));
  const [first] = chosen;

  const addFiles = async () => {
    const batch: GalleryItem[] = [];
    for (const item of (await pickFiles({ accept: 'image/*,video/*', multiple: true })).map(itemOf)) {
      if (item.type === 'image' || (await canOpenVideo(item.file))) batch.push(item);
      else notify(new UnplayableVideo(item.file.name).message, 'error');
    }
    if (batch.length === 0) return;
    setLoaded((older) => [...batch, ...older]);
    setSelectedIds((ids) => [...ids, ...batch.map(({ id }) => id)]);
    notify(`Loaded ${batch.length} ${items(batch.length)} from gallery`, 'success', { subject: 'sent' });
  };
  const addFirstFiles = useEffectEvent(() => loaded.length === 0 && addFiles());
  useEffect(() => {
    if (!isOpen) return;
    const timer = setTimeout(() => addFirstFiles(), CHOOSER_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);

  const toggle = (id: string) => {
    triggerHaptic();
    setSelectedIds(selectedIds.includes(id) ? selectedIds.filter((other) => other !== id) : [...selectedIds, id]);
  };

  const sendSelection = async () => {
    if (!first) return;
    setSelectedIds([]);
    setCaption('');
    onClose();
    if (viewOnce && onSendDisappearingMedia) {
      for (const { type, file } of chosen) onSendDisappearingMedia({ type, file });
      return notify(`Sent ${chosen.length} View Once ${items(chosen.length)}! 👁️`, 'gold', { subject: 'sent' });
    }
    let sentCount = 0;
    const sending = chosen.map(async ({ id, type, file }) => {
      const text = id === first.id ? caption.trim() : '';
      const isSent = await onSendMedia({ type, file, name: file.name || `Gallery_${type}_${id}`, caption: text || undefined });
      if (isSent) sentCount += 1;
      else if (isSent === false) {
        // Ready for another try when the sheet next opens.
        setSelectedIds((ids) => (ids.includes(id) ? ids : [...ids, id]));
        setCaption((newer) => newer || text);
      }
    });
    await Promise.all(sending);
    if (sentCount > 0) notify(`Sent ${sentCount} media ${items(sentCount)}!`, 'success', { subject: 'sent' });
  };

  const sendEdited = async ({ id, type, file: original }: GalleryItem, { file, ...result }: EditorResult) => {
    setEdited(null);
    onClose();
    let isSent: IsSent = true;
    if (result.isDisappearing && onSendDisappearingMedia) onSendDisappearingMedia({ type, file });
    else isSent = await onSendMedia({ type, file, name: file.name, caption: result.caption || undefined });
    if (isSent === false) {
      setLoaded((list) => list.map((item) => (item.id === id ? { ...item, file } : item)));
      return setCaption((newer) => newer || result.caption);
    }
    // The recipient gets a video without its edits.
    if (isSent && (!isPersistent || file !== original)) notify('Sent edited media! ✨', 'success', { subject: 'sent' });
  };

  return (
    <Sheet
      open={isOpen}
      onClose={onClose}
      title="Send Media"
      closeLabel="Close"
      header={
        <div className="-mr-2 flex items-center justify-between">
          <Button size="small" icon={Plus} onClick={addFiles}>
            Add Photos
          </Button>
          <HdToggle />
        </div>
      }
      footer={
        <form
          onSubmit={(event) => {
            event.preventDefault();
            sendSelection();
          }}
          className="flex items-center gap-2"
        >
          {first && (
            <button
              type="button"
              title="Edit Photo / Video"
              aria-label="Edit Photo / Video"
              onClick={() => setEdited(first)}
              className="relative size-11 shrink-0 overflow-hidden rounded-card"
            >
              <Thumbnail item={first} />
              <span className="absolute inset-0 grid place-items-center bg-black/45 text-white">
                <Pencil aria-hidden size={17} />
              </span>
            </button>
          )}
          <Field
            label="Caption"
            labelHidden
            variant="pill"
            autoComplete="off"
            placeholder={first ? 'Add a caption...' : 'Select photos or videos...'}
            value={caption}
            onChange={setCaption}
            className="min-w-0 flex-1"
          />
          {onSendDisappearingMedia && <ViewOnceToggle isOn={viewOnce} onChange={setViewOnce} onNotice="View Once photo/video enabled 👁️" />}
          <span className="relative flex">
            <IconButton type="submit" label="Send selected media" icon={ArrowUp} variant="accent" disabled={!first} />
            {first && (
              <span className="absolute -top-1 -right-1 grid h-5 min-w-5 place-items-center rounded-full bg-white px-1 text-xs font-extrabold text-ground ring-2 ring-panel">
                {chosen.length}
              </span>
            )}
          </span>
        </form>
      }
    >
      {loaded.length === 0 ? (
        <button
          type="button"
          onClick={addFiles}
          className="flex h-56 w-full flex-col items-center justify-center rounded-media border border-dashed border-white/20 transition-colors hover:bg-white/4"
        >
          <ImagePlus aria-hidden size={36} strokeWidth={1.5} className="mb-3 text-amber" />
          <span className="text-lg font-extrabold text-white">Select Photos or Videos</span>
          <span className="text-sm text-muted">Choose from your device gallery</span>
        </button>
      ) : (
        <div className="grid grid-cols-3 gap-2 sm:grid-cols-4">
          {loaded.map((item) => (
            <Tile key={item.id} item={item} position={selectedIds.indexOf(item.id) + 1} onToggle={() => toggle(item.id)} />
          ))}
        </div>
      )}
      {lastEdited && (
        <MediaSendEditor
          isOpen={edited !== null}
          mediaItem={lastEdited}
          initialCaption={caption}
          recipientName={recipientName || DEMO_ACCOUNT.name}
          allowDisappearing={Boolean(onSendDisappearingMedia)}
          onClose={() => setEdited(null)}
          onSend={(result) => sendEdited(lastEdited, result)}
        />
      )}
    </Sheet>
  );
}

function Thumbnail({ item: { type, file }, showDuration = false }: { item: GalleryItem; showDuration?: boolean }) {
  const url = useObjectUrl(file);
  const duration = useMediaDuration(showDuration && type === 'video' ? url : undefined);
  return (
    <>
      {url && <MediaThumb src={url} kind={type} className="size-full [&_svg]:hidden" />}
      {duration !== undefined && (
        <span className="glass absolute bottom-1.5 left-1.5 rounded-full px-2 py-0.5 text-xs font-bold text-white tabular-nums">
          {formatDuration(duration)}
        </span>
      )}
    </>
  );
}

/** `position` is the place in the selection, or 0. */
function Tile({ item, position, onToggle }: { item: GalleryItem; position: number; onToggle(): void }) {
  return (
    <button
      type="button"
      aria-label={item.file.name}
      aria-pressed={position > 0}
      onClick={onToggle}
      className={cx(
        'relative aspect-square overflow-hidden rounded-card bg-card transition active:scale-97',
        position > 0 && 'ring-2 ring-amber',
      )}
    >
      <Thumbnail item={item} showDuration />
      <span
        className={cx(
          'absolute top-1.5 right-1.5 grid size-6 place-items-center rounded-full text-xs font-extrabold',
          position > 0 ? 'accent' : 'bg-black/30 ring-[1.5px] ring-white ring-inset',
        )}
      >
        {position || ''}
      </span>
    </button>
  );
}
