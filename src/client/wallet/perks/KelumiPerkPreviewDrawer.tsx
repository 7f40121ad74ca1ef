import { ChevronLeft, ChevronRight } from 'lucide-react';
import { Button, cx, IconButton, Sheet } from '#/client/kit/index.ts';
import { resolvePerkPreview } from './resolvePerkPreview.ts';

interface KelumiPerkPreviewDrawerProps {
  isOpen: boolean;
  onClose(): void;
  /** The names of one plan's perks. */
  perks: string[];
  activeIndex: number;
  planName: string;
  onNavigate(index: number): void;
}

/** Explains a plan's perks one at a time, each with an animation and a mock-up. */
export default function KelumiPerkPreviewDrawer({
  isOpen,
  onClose,
  perks,
  activeIndex,
  planName,
  onNavigate,
}: KelumiPerkPreviewDrawerProps) {
  const name = perks[activeIndex] || perks[0] || '';
  const { animation: Animation, preview: Preview, desc } = resolvePerkPreview(name);
  const isLast = activeIndex >= perks.length - 1;
  const step = (by: number) => onNavigate((activeIndex + by + perks.length) % perks.length);

  const footer = (
    <>
      <div className="-mt-1 mb-2 flex items-center justify-between">
        <IconButton label="Previous perk" icon={ChevronLeft} onClick={() => step(-1)} />
        <div className="flex">
          {perks.map((perk, index) => (
            <button
              key={perk}
              type="button"
              title={`View perk ${index + 1}`}
              aria-label={`View perk ${index + 1}`}
              aria-current={index === activeIndex}
              onClick={() => onNavigate(index)}
              className="flex h-11 items-center rounded-full px-2.5"
            >
              <span className={cx('h-1.5 rounded-full', index === activeIndex ? 'w-6 bg-orange' : 'w-1.5 bg-white/30')} />
            </button>
          ))}
        </div>
        <IconButton label="Next perk" icon={ChevronRight} onClick={() => step(1)} />
      </div>
      <Button variant="accent" fullWidth onClick={isLast ? onClose : () => step(1)}>
        {isLast ? 'Done exploring' : 'Next feature'}
        {!isLast && <ChevronRight aria-hidden size={18} />}
      </Button>
    </>
  );

  return (
    <Sheet
      open={isOpen}
      onClose={onClose}
      size="large"
      title={`${planName} perks`}
      titleHidden
      closeLabel="Close"
      header={
        <p className="pt-3 text-xs font-extrabold tracking-wider text-amber uppercase">
          {planName} · {activeIndex + 1} of {perks.length}
        </p>
      }
      footer={footer}
    >
      <Animation />
      <h3 className="mt-1 text-center text-xl font-extrabold text-balance text-white">{name}</h3>
      <p className="mx-auto mt-1.5 max-w-sm text-center text-sm text-muted">{desc}</p>
      <p className="mt-5 mb-2 text-center text-2xs font-bold tracking-wider text-muted uppercase">Kelumi App Preview</p>
      <Preview />
    </Sheet>
  );
}
