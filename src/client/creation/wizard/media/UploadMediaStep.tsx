import { Camera, ChevronLeft, ChevronRight, ImagePlus, Plus, Trash2, X } from 'lucide-react';
import type { DragEvent } from 'react';
import { Button, cx, type Icon, IconButton, Segments } from '#/client/kit/index.ts';
import { focusStep, notify, useStore } from '#/services/lib/index.ts';
import { closeUploadWizard } from '#/services/state/overlays.ts';
import type { PostType } from '../../publish/payload.ts';
import { discardDraft, draft } from '../draft.ts';
import { ItemButton, ItemPreview, ThumbLabel } from '../ItemViews.tsx';
import { StepFrame } from '../StepFrame.tsx';
import { activateItem, clearSelection, MAX_ITEMS, removeItem, selection, type WizardMediaItem } from '../selection.ts';
import { importPickedFiles, openMediaLibrary } from './importMedia.ts';

const POST_TYPES = [
  { value: 'post', label: 'POST' },
  { value: 'reels', label: 'REELS' },
  { value: 'status', label: 'STATUS' },
] as const;

interface UploadMediaStepProps {
  postType: PostType;
  onChangePostType(postType: PostType): void;
  onOpenCamera(): void;
  onNext(): void;
}

function importDropped(event: DragEvent): void {
  event.preventDefault();
  importPickedFiles([...event.dataTransfer.files]);
}

export function UploadMediaStep({ postType, onChangePostType, onOpenCamera, onNext }: UploadMediaStepProps) {
  const { items, activeUrl, isImporting } = useStore(selection, (state) => state);
  const active = items.find(({ url }) => url === activeUrl);
  return (
    <StepFrame
      title="New Post"
      exit="Close"
      onExit={closeUploadWizard}
      onDragOver={(event) => event.preventDefault()}
      onDrop={importDropped}
      footer={
        <>
          <Segments label="Post type" options={POST_TYPES} value={postType} onChange={onChangePostType} />
          <Button variant="accent" size="large" disabled={!active && !isImporting} loading={isImporting} onClick={onNext}>
            Continue to Edit{active && ` (${items.length})`}
          </Button>
        </>
      }
    >
      {active ? (
        <>
          <ActivePreview items={items} active={active} />
          <SelectionStrip items={items} active={active} onOpenCamera={onOpenCamera} />
        </>
      ) : (
        <div className="glow grid flex-1 content-center gap-6 rounded-media bg-panel p-6">
          <div className="grid grid-cols-2 gap-3">
            <SourceTile label="Upload" icon={ImagePlus} isPrimary onClick={openMediaLibrary} />
            <SourceTile label="Camera" icon={Camera} onClick={onOpenCamera} />
          </div>
          <p ref={focusStep} className="text-center text-balance text-muted">
            Select existing photos/videos from your library or open the camera to snap a fresh selfie.
          </p>
        </div>
      )}
    </StepFrame>
  );
}

interface TileProps {
  label: string;
  icon: Icon;
  onClick(): void;
}

function SourceTile({ label, icon: TileIcon, isPrimary, onClick }: TileProps & { isPrimary?: boolean }) {
  return (
    <button
      type="button"
      title={label}
      onClick={onClick}
      className="grid aspect-square place-content-center justify-items-center gap-3 rounded-media bg-white/6 font-bold text-white ring-1 ring-hairline transition hover:bg-white/10 active:scale-97"
    >
      <span className={cx('grid size-16 place-items-center rounded-full', isPrimary ? 'accent' : 'bg-white/10')}>
        <TileIcon aria-hidden size={28} />
      </span>
      {label}
    </button>
  );
}

interface SelectionProps {
  items: WizardMediaItem[];
  active: WizardMediaItem;
}

function ActivePreview({ items, active }: SelectionProps) {
  const move = (by: number) => activateItem((items.at((items.indexOf(active) + by) % items.length) ?? active).url);
  return (
    <div className="relative min-h-48 flex-1 overflow-hidden rounded-media bg-panel">
      <ItemPreview item={active} />
      <IconButton
        label="Remove from selection"
        icon={Trash2}
        iconSize={19}
        variant="glass"
        onClick={() => removeItem(active.url)}
        className="absolute top-3 right-3"
      />
      {items.length > 1 && (
        <>
          <div className="absolute inset-x-3 top-1/2 flex -translate-y-1/2 justify-between">
            <IconButton label="Previous item" icon={ChevronLeft} variant="glass" onClick={() => move(-1)} />
            <IconButton label="Next item" icon={ChevronRight} variant="glass" onClick={() => move(1)} />
          </div>
          <div aria-hidden className="glass absolute bottom-3 left-1/2 flex -translate-x-1/2 gap-1.5 rounded-full p-2">
            {items.map((item) => (
              <span key={item.url} className={cx('size-1.5 rounded-full', item === active ? 'bg-amber' : 'bg-white/50')} />
            ))}
          </div>
        </>
      )}
    </div>
  );
}

function clearAll(): void {
  // Of a kept draft, the text of another post would remain.
  if (draft.get().isKept) discardDraft();
  else clearSelection();
  notify('Selection cleared', 'success', { subject: 'selection' });
}

function SelectionStrip({ items, active, onOpenCamera }: SelectionProps & { onOpenCamera(): void }) {
  return (
    <div>
      <div className="flex items-center justify-between">
        <h3 ref={focusStep} className="text-sm font-bold text-white tabular-nums">
          Selected Content ({items.length}/{MAX_ITEMS})
        </h3>
        <Button variant="quiet" size="small" onClick={clearAll} className="-mr-3">
          Clear All
        </Button>
      </div>
      <div className="scroll-row -mx-4 gap-2.5 px-4 pt-2 pb-1">
        {items.map((item, index) => (
          <div key={item.url} className="relative shrink-0">
            <ItemButton item={item} index={index} isActive={item === active} onClick={() => activateItem(item.url)} className="size-18">
              <ThumbLabel className="bottom-1.5 left-1.5">{index + 1}</ThumbLabel>
              {item.type === 'video' && <ThumbLabel className="right-1.5 bottom-1.5">VID</ThumbLabel>}
            </ItemButton>
            <button
              type="button"
              aria-label={`Remove item ${index + 1}`}
              onClick={() => removeItem(item.url)}
              className="absolute -top-1.5 -right-1.5 grid size-6 place-items-center rounded-full bg-raised text-white ring-2 ring-ground"
            >
              <X aria-hidden size={13} strokeWidth={3} />
            </button>
          </div>
        ))}
        {items.length < MAX_ITEMS && (
          <>
            <StripTile label="ADD" title="Upload more media" icon={Plus} onClick={openMediaLibrary} />
            <StripTile label="SNAP" title="Take a selfie" icon={Camera} onClick={onOpenCamera} />
          </>
        )}
      </div>
    </div>
  );
}

function StripTile({ label, title, icon: TileIcon, onClick }: TileProps & { title: string }) {
  return (
    <button
      type="button"
      title={title}
      onClick={onClick}
      className="grid size-18 shrink-0 place-content-center justify-items-center gap-1 rounded-card bg-card text-2xs font-bold text-soft hover:bg-raised"
    >
      <TileIcon aria-hidden size={20} className="text-amber" />
      {label}
    </button>
  );
}
