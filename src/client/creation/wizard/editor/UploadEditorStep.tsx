import { Blend, Mic, RotateCw, Scissors, SlidersHorizontal, Type } from 'lucide-react';
import { type PointerEvent, useState } from 'react';
import { Button, cx, DemoNote, type Icon } from '#/client/kit/index.ts';
import { ItemButton, ItemPreview, ThumbLabel } from '../ItemViews.tsx';
import { StepFrame } from '../StepFrame.tsx';
import { updateItem, useSelectedItems } from '../selection.ts';
import { NO_SCREEN_EDITS, previewFilterCss } from './edits.ts';
import { SoundtrackPicker } from './SoundtrackPicker.tsx';
import { AdjustPanel, announceEdit, ClipsPanel, FilterPanel, TextPanel, VoicePanel } from './ToolPanels.tsx';

const ADJUST = { label: 'Adjust', icon: SlidersHorizontal, Panel: AdjustPanel };
const PHOTO_TOOLS = [{ label: 'Filter', icon: Blend, Panel: FilterPanel }, ADJUST, { label: 'Text', icon: Type, Panel: TextPanel }];
const VIDEO_TOOLS = [
  ...PHOTO_TOOLS,
  { label: 'Clips', icon: Scissors, Panel: ClipsPanel },
  { label: 'Voice', icon: Mic, Panel: VoicePanel },
];

/** A preview of edits. None of them reaches the published media. */
export function UploadEditorStep({ onBack, onNext }: { onBack(): void; onNext(): void }) {
  const items = useSelectedItems();
  const [activeIndex, setActiveIndex] = useState(0);
  const [chosenTool, setChosenTool] = useState(ADJUST);
  const [screen, setScreen] = useState(NO_SCREEN_EDITS);
  const item = items[activeIndex];
  if (!item) return null;
  const tools = item.type === 'video' ? VIDEO_TOOLS : PHOTO_TOOLS;
  const tool = tools.includes(chosenTool) ? chosenTool : ADJUST;
  const rotate = () => {
    updateItem(item.url, { rotation: (item.rotation + 90) % 360 });
    announceEdit('Rotated 90°');
  };

  return (
    <StepFrame
      title="Editor Studio"
      exit="Back"
      onExit={onBack}
      footer={
        <>
          <DemoNote className="justify-center">Preview only: edits are not applied to your upload.</DemoNote>
          <div className="grid grid-cols-[1fr_2fr] gap-3">
            <Button onClick={onBack}>Back</Button>
            <Button variant="accent" onClick={onNext}>
              Next
            </Button>
          </div>
        </>
      }
    >
      <div className="flex flex-1 gap-2">
        <div className="grid min-h-48 min-w-0 flex-1 place-items-center [container-type:size]">
          <div className="relative aspect-3/4 w-[min(100cqw,75cqh)] overflow-hidden rounded-media bg-panel">
            <div
              className="absolute inset-0 overflow-hidden transition-transform duration-300"
              style={{ rotate: `${item.rotation}deg`, scale: item.rotation % 180 ? 0.75 : 1 }}
            >
              <ItemPreview item={item} filter={previewFilterCss(item)} />
            </div>
            {screen.text.trim() && <OverlayText text={screen.text} color={screen.textColor} />}
            <SoundtrackPicker isOffered={item.type === 'video'} />
            {items.length > 1 && (
              <ThumbLabel className="right-3 bottom-3 py-0.5">
                {activeIndex + 1} / {items.length}
              </ThumbLabel>
            )}
          </div>
        </div>
        <div className="flex flex-col justify-center">
          {tools.map((other) => (
            <ToolButton
              key={other.label}
              label={other.label}
              icon={other.icon}
              isActive={other === tool}
              onClick={() => setChosenTool(other)}
            />
          ))}
          <ToolButton label="Rotate" title="Rotate Media" icon={RotateCw} onClick={rotate} />
        </div>
      </div>
      {items.length > 1 && (
        <div className="scroll-row -mx-4 -my-0.5 shrink-0 justify-center-safe gap-2 px-4 py-0.5">
          {items.map((other, index) => (
            <ItemButton
              key={other.url}
              item={other}
              index={index}
              isActive={other === item}
              onClick={() => setActiveIndex(index)}
              className="size-11"
            />
          ))}
        </div>
      )}
      <tool.Panel item={item} screen={screen} onChange={(change) => setScreen({ ...screen, ...change })} />
    </StepFrame>
  );
}

interface ToolButtonProps {
  label: string;
  title?: string;
  icon: Icon;
  isActive?: boolean;
  onClick(): void;
}

function ToolButton({ label, title, icon: ToolIcon, isActive, onClick }: ToolButtonProps) {
  return (
    <button
      type="button"
      title={title}
      aria-pressed={isActive}
      onClick={onClick}
      className={cx(
        'grid max-h-15 min-h-11 w-14 flex-1 place-content-center justify-items-center gap-0.5 rounded-card text-2xs font-bold transition-colors',
        isActive ? 'bg-amber/12 text-amber' : 'text-soft hover:bg-white/6',
      )}
    >
      <ToolIcon aria-hidden size={20} />
      {label}
    </button>
  );
}

const within = (limit: number, value: number): number => Math.min(limit, Math.max(-limit, value));

function OverlayText({ text, color }: { text: string; color: string }) {
  const [offset, setOffset] = useState({ x: 0, y: 0 });
  /** While dragging, the pointer's position minus the offset. */
  const [grip, setGrip] = useState<typeof offset>();
  const grab = ({ currentTarget, pointerId, clientX, clientY }: PointerEvent) => {
    currentTarget.setPointerCapture(pointerId);
    setGrip({ x: clientX - offset.x, y: clientY - offset.y });
  };
  return (
    <p
      onPointerDown={grab}
      onPointerMove={({ clientX, clientY }) => grip && setOffset({ x: within(140, clientX - grip.x), y: within(160, clientY - grip.y) })}
      onLostPointerCapture={() => setGrip(undefined)}
      style={{ color, translate: `${offset.x}px ${offset.y}px`, scale: grip ? 1.05 : 1 }}
      className="absolute inset-0 m-auto size-fit max-w-[85%] cursor-grab touch-none text-center text-2xl font-extrabold select-none text-shadow-black/70 text-shadow-lg"
    >
      {text}
    </p>
  );
}
