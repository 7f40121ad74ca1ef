import { Mic, Square } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, centreInRow, cx, Field, IconButton, RangeRow, Segments } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import { ItemThumb } from '../ItemViews.tsx';
import { updateItem, type WizardMediaItem } from '../selection.ts';
import { FILTER_PRESETS, isEdited, type ScreenEdits } from './edits.ts';

export interface ToolPanelProps {
  item: WizardMediaItem;
  screen: ScreenEdits;
  onChange(change: Partial<ScreenEdits>): void;
}

/** Each toast replaces the last, so that they never pile up over the preview. */
export const announceEdit = (text: string): void => notify(text, 'success', { subject: 'editor' });

function Panel({ title, onReset, children }: { title: string; onReset?: (() => void) | false; children: ReactNode }) {
  return (
    <section className="h-46 shrink-0 rounded-media bg-panel px-4 text-sm">
      <div className="flex h-11 items-center justify-between">
        <h3 className="text-base font-extrabold text-white">{title}</h3>
        {onReset && (
          <Button variant="quiet" size="small" onClick={onReset} className="-mr-3">
            Original
          </Button>
        )}
      </div>
      {children}
    </section>
  );
}

export function FilterPanel({ item }: ToolPanelProps) {
  const reset = () => {
    updateItem(item.url, { filter: 'none' });
    announceEdit('Filter set to original');
  };
  return (
    <Panel title="Photo filters" onReset={reset}>
      <div className="scroll-row -mx-4 gap-2.5 px-4 py-1">
        {FILTER_PRESETS.map(({ id, name, css }) => (
          <button
            key={id}
            ref={id === item.filter ? centreInRow : undefined}
            type="button"
            aria-pressed={id === item.filter}
            onClick={() => updateItem(item.url, { filter: id })}
            className={cx('grid shrink-0 gap-1.5 rounded-card text-xs font-bold', id === item.filter ? 'text-amber' : 'text-muted')}
          >
            <div className={cx('rounded-card', id === item.filter && 'ring-2 ring-amber')}>
              <div style={{ filter: css }}>
                <ItemThumb item={item} className="h-23 w-18 rounded-card" />
              </div>
            </div>
            {name}
          </button>
        ))}
      </div>
    </Panel>
  );
}

const SLIDERS = [
  { name: 'brightness', label: 'Brightness', min: 50, max: 150 },
  { name: 'contrast', label: 'Contrast', min: 50, max: 150 },
  { name: 'saturation', label: 'Saturation', min: 0, max: 200 },
  { name: 'blur', label: 'Blur', min: 0, max: 100 },
] as const;

export function AdjustPanel({ item, screen }: ToolPanelProps) {
  const reset = () => {
    updateItem(item.url, { brightness: 100, contrast: 100, saturation: 100, blur: 0 });
    announceEdit('Sliders set to original');
  };
  return (
    <Panel title="Color adjustments" onReset={isEdited(item, screen) && reset}>
      <div className="grid grid-cols-2 gap-x-6 gap-y-1 pt-1 large-text:grid-cols-1">
        {SLIDERS.map(({ name, ...slider }) => (
          <RangeRow
            key={name}
            {...slider}
            value={item[name]}
            valueText={`${item[name]}%`}
            onChange={(value) => updateItem(item.url, { [name]: value })}
          />
        ))}
      </div>
    </Panel>
  );
}

const TEXT_COLORS = Object.entries({
  White: '#FFFFFF',
  Orange: '#FF5E00',
  Amber: '#FFAE00',
  Red: '#EF4444',
  Cyan: '#06B6D4',
  Grey: '#A1A1AA',
  Black: '#000000',
});

export function TextPanel({ screen, onChange }: ToolPanelProps) {
  return (
    <Panel title="Add text overlay">
      <Field label="Overlay text" labelHidden placeholder="Type text here..." value={screen.text} onChange={(text) => onChange({ text })} />
      <fieldset className="mt-3 flex min-w-0 justify-between">
        <legend className="mb-2 font-semibold text-white">Text Color</legend>
        {TEXT_COLORS.map(([name, textColor]) => (
          <button
            key={name}
            type="button"
            aria-label={name}
            aria-pressed={textColor === screen.textColor}
            onClick={() => onChange({ textColor })}
            style={{ backgroundColor: textColor }}
            className={cx(
              'touch-target size-8 rounded-full',
              textColor === screen.textColor ? 'ring-2 ring-white ring-offset-2 ring-offset-panel' : 'ring-1 ring-white/25',
            )}
          />
        ))}
      </fieldset>
    </Panel>
  );
}

const SPEEDS = ['0.5', '1', '1.5', '2'].map((value) => ({ value, label: `${value}x` }));

export function ClipsPanel({ screen: { clipStart, clipEnd, speed }, onChange }: ToolPanelProps) {
  const changeSpeed = (next: string) => {
    onChange({ speed: next });
    announceEdit(`Playback speed: ${next}x`);
  };
  return (
    <Panel title="Adjust clips duration">
      <div className="grid grid-cols-2 gap-x-6 pt-1">
        <RangeRow
          label="Start:"
          max={50}
          value={clipStart}
          valueText={`${clipStart}%`}
          onChange={(value) => onChange({ clipStart: value })}
        />
        <RangeRow label="End:" min={50} value={clipEnd} valueText={`${clipEnd}%`} onChange={(value) => onChange({ clipEnd: value })} />
      </div>
      <div className="mt-3 flex items-center gap-4">
        <p className="font-semibold text-white">Video Speed</p>
        <Segments label="Video Speed" options={SPEEDS} value={speed} onChange={changeSpeed} className="flex-1" />
      </div>
    </Panel>
  );
}

const VOICE_OVER_CAPTIONS = { none: 'Tap mic to record voice-over', recording: 'Recording audio...', added: 'Voice-over added' };

export function VoicePanel({ screen: { voiceOver }, onChange }: ToolPanelProps) {
  const isRecording = voiceOver === 'recording';
  const toggle = () => {
    onChange({ voiceOver: isRecording ? 'added' : 'recording' });
    if (isRecording) announceEdit('Voice-over track recorded');
  };
  const remove = () => {
    onChange({ voiceOver: 'none' });
    announceEdit('Voice-over track removed');
  };
  return (
    <Panel title="Voice-over controls">
      <div className="grid justify-items-center gap-2 pt-2">
        <IconButton label="Record voice-over" icon={isRecording ? Square : Mic} variant="accent" pressed={isRecording} onClick={toggle} />
        <p className="text-soft">{VOICE_OVER_CAPTIONS[voiceOver]}</p>
        {voiceOver === 'added' && (
          <Button variant="danger" size="small" onClick={remove}>
            Delete voice-over
          </Button>
        )}
      </div>
    </Panel>
  );
}
