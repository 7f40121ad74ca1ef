import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useId, useState } from 'react';
import { Button, Field, IconButton } from '#/client/kit/index.ts';
import type { PostType } from '../../publish/payload.ts';
import { ItemButton, ItemThumb, ThumbLabel } from '../ItemViews.tsx';
import { useSelectedItems } from '../selection.ts';
import { type DetailsProps, hasWriteUps, writeUpsOf } from './postDetails.ts';

const SHORTCUTS = Object.entries({ '# Hashtags': '#', '@ Friends': '@', '#LagosVibes': '#LagosVibes', '#AfricanArt': '#AfricanArt' });

/** The caption, or one write-up per item for a status of several. */
export function CaptionPanel({ postType, details, onChange }: DetailsProps & { postType: PostType }) {
  const items = useSelectedItems();
  const fieldId = useId();
  const [index, setIndex] = useState(0);
  const item = items[index];
  if (!item) return null;
  const isPerItem = hasWriteUps(postType, items);
  const writeUps = writeUpsOf(items, details);
  const text = isPerItem ? (writeUps[index] ?? '') : details.caption;
  const label = isPerItem ? `Write-up for Status Content #${index + 1}` : 'Post Description';

  const write = (next: string) =>
    onChange({ ...(index === 0 && { caption: next }), ...(isPerItem && { writeUps: { ...details.writeUps, [item.url]: next } }) });
  const append = (addition: string) => {
    write(`${text} ${addition}`.trim());
    document.getElementById(fieldId)?.focus();
  };

  return (
    <>
      {isPerItem && (
        <section className="surface p-4">
          <div className="flex items-baseline justify-between gap-3 text-sm tabular-nums">
            <h3 className="font-bold text-white">Multiple Status Contents ({items.length})</h3>
            <p className="font-bold text-amber">
              Item {index + 1} of {items.length}
            </p>
          </div>
          <div className="scroll-row -mx-4 gap-2.5 px-4 py-3">
            {items.map((other, place) => (
              <ItemButton
                key={other.url}
                item={other}
                index={place}
                isActive={place === index}
                onClick={() => setIndex(place)}
                className="size-14"
              >
                <ThumbLabel className="bottom-1 left-1">#{place + 1}</ThumbLabel>
                {writeUps[place]?.trim() && (
                  <span title="Has write-up" className="absolute -top-1 -right-1 size-3 rounded-full bg-green ring-2 ring-panel" />
                )}
              </ItemButton>
            ))}
          </div>
          <p className="text-xs text-muted">Select each content item above to write an individual caption/write-up for it.</p>
        </section>
      )}
      <section>
        <div className="flex min-h-8 items-center">
          <p aria-hidden className="flex-1 text-sm font-semibold text-soft">
            {label}
          </p>
          {isPerItem && (
            <>
              <IconButton label="Previous Status Item" icon={ChevronLeft} disabled={index === 0} onClick={() => setIndex(index - 1)} />
              <IconButton
                label="Next Status Item"
                icon={ChevronRight}
                disabled={index === items.length - 1}
                onClick={() => setIndex(index + 1)}
              />
            </>
          )}
        </div>
        <div className="flex items-start gap-3 large-text:flex-wrap">
          <Field
            id={fieldId}
            label={label}
            labelHidden
            rows={4}
            placeholder={postType === 'status' ? `Add write-up for status #${index + 1}...` : 'Describe your post...'}
            value={text}
            onChange={write}
            className="min-w-0 flex-1 large-text:basis-full"
          />
          <div className="relative">
            <ItemThumb item={item} className="h-31 w-23 rounded-card" />
            <ThumbLabel className="bottom-2 left-2">{isPerItem ? `#${index + 1}` : 'Cover'}</ThumbLabel>
          </div>
        </div>
        <div className="scroll-row -mx-4 mt-2 gap-2 px-4 py-1">
          {SHORTCUTS.map(([name, addition]) => (
            <Button key={name} size="small" onClick={() => append(addition)}>
              {name}
            </Button>
          ))}
        </div>
      </section>
    </>
  );
}
