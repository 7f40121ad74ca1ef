import { type Edits, NO_EDITS } from '../selection.ts';

export const FILTER_PRESETS = [
  { id: 'none', name: 'Original', css: '' },
  { id: 'vivid', name: 'Vivid', css: 'contrast(115%) saturate(135%) brightness(105%)' },
  { id: 'noir', name: 'Noir', css: 'grayscale(100%) contrast(125%)' },
  { id: 'warm', name: 'Warm', css: 'sepia(35%) saturate(125%) brightness(102%)' },
  { id: 'cool', name: 'Cool', css: 'hue-rotate(180deg) saturate(110%)' },
  { id: 'fade', name: 'Fade', css: 'contrast(90%) brightness(108%) saturate(75%)' },
  { id: 'vintage', name: 'Vintage', css: 'sepia(50%) contrast(110%) brightness(95%)' },
  { id: 'crisp', name: 'Crisp', css: 'contrast(130%) brightness(105%)' },
  { id: 'moody', name: 'Moody', css: 'contrast(125%) brightness(90%) saturate(75%)' },
];

export function previewFilterCss({ filter, brightness, contrast, saturation, blur }: Edits): string {
  const preset = FILTER_PRESETS.find(({ id }) => id === filter)?.css ?? '';
  const blurring = blur > 0 ? `blur(${(blur * 15) / 100}px)` : '';
  return `${preset} brightness(${brightness}%) contrast(${contrast}%) saturate(${saturation}%) ${blurring}`.trim();
}

/** Settings of the editor screen. They apply to every item and are dropped when the step is left. */
export const NO_SCREEN_EDITS = {
  text: '',
  textColor: '#FF5E00',
  /** Percent of the video's length. */
  clipStart: 0,
  clipEnd: 100,
  speed: '1',
  voiceOver: 'none' as 'none' | 'recording' | 'added',
};

export type ScreenEdits = typeof NO_SCREEN_EDITS;

export const isEdited = (item: Edits, { text, voiceOver }: ScreenEdits): boolean =>
  (Object.keys(NO_EDITS) as (keyof Edits)[]).some((name) => item[name] !== NO_EDITS[name]) || text.trim() !== '' || voiceOver === 'added';
