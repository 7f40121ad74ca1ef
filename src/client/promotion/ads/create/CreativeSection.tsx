/*
 * Shows the creative that the draft has selected, next to tiles for changing it and for seeing the
 * ad. Nothing is chosen here: the buttons only set the draft's overlay, and CreativePicker opens
 * when that is 'creatives'. The selected tile then follows the draft.
 */
import { Check, ChevronRight, Eye, Play, RefreshCw } from 'lucide-react';
import { Button, cx, type Icon, IconDisc, MediaThumb } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { type Draft, selectedCreative } from '../draft.ts';
import { Section } from './Section.tsx';

/**
 * Gives the three tiles one 3:4 shape. The relative position anchors the check badge and the
 * caption, which are placed absolutely in the selected tile, and the hidden overflow clips the
 * picture to the rounded corners.
 */
const TILE = 'relative aspect-[3/4] overflow-hidden rounded-media transition duration-150 active:scale-97';

function ActionTile({ icon: TileIcon, label, onClick }: { icon: Icon; label: string; onClick(): void }) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={cx(TILE, 'flex flex-col items-center justify-center gap-2.5 bg-card text-sm font-bold text-white hover:bg-raised')}
    >
      <IconDisc icon={TileIcon} />
      {label}
    </button>
  );
}

export function CreativeSection({ draft }: { draft: Draft }) {
  // The result is destructured without a fallback, so selectedCreative has to return a creative
  // for every state of the draft.
  const { title, mediaUrl, views } = useStore(draft, selectedCreative);
  // Shared by the header's count button, the selected tile and the Change tile. It writes the same
  // field as preview below, so one overlay replaces the other and the two are not open together.
  const pick = () => draft.set({ overlay: 'creatives' });
  const preview = () => draft.set({ overlay: 'preview' });
  // The selected tile's aria-label replaces its contents as the accessible name, which is why it
  // repeats the title and the views. Without a picture the title fills the tile, with padding
  // below that leaves room for the caption.
  return (
    <Section
      title="Select creatives"
      end={
        <>
          <Button variant="quiet" size="small" onClick={preview}>
            Ad Preview
          </Button>
          <Button variant="quiet" size="small" onClick={pick} className="-mr-2 gap-0.5 pr-1 pl-2 text-soft">
            1 creative
            <ChevronRight aria-hidden size={18} />
          </Button>
        </>
      }
    >
      <div className="grid grid-cols-3 gap-2.5">
        <button
          type="button"
          aria-label={`Selected creative: ${title}, ${views} views`}
          onClick={pick}
          className={cx(TILE, 'bg-card ring-2 ring-amber ring-offset-2 ring-offset-ground')}
        >
          {mediaUrl ? (
            <MediaThumb src={mediaUrl} className="size-full" />
          ) : (
            <span className="line-clamp-4 px-3 pb-8 text-sm font-bold text-white">{title}</span>
          )}
          <span className="absolute top-2 left-2 grid size-6 place-items-center rounded-full bg-amber text-ink">
            <Check aria-hidden size={14} strokeWidth={3.5} />
          </span>
          <span className="absolute inset-x-0 bottom-0 bg-linear-to-t from-black/85 via-black/65 to-transparent px-2.5 pt-10 pb-2 text-left text-xs text-white">
            <span className="block truncate font-bold">{title}</span>
            <span className="flex items-center gap-1 tabular-nums">
              <Play aria-hidden size={11} className="fill-current" />
              {views}
            </span>
          </span>
        </button>
        <ActionTile icon={RefreshCw} label="Change" onClick={pick} />
        <ActionTile icon={Eye} label="View Look" onClick={preview} />
      </div>
    </Section>
  );
}
