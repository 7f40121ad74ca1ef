/*
 * Edits the audience part of the ad draft, and every value it shows comes from that shared draft
 * store, not from component state. Choosing a radio option writes audienceMode, and the location,
 * age and interest controls are mounted only while that mode is 'custom'. Simple edits go back
 * through draft.set, while the interest list changes through addInterest and removeInterest.
 */
import { SlidersHorizontal, Sparkles } from 'lucide-react';
import type { SubmitEvent } from 'react';
import { WordTags } from '#/client/common/WordTags.tsx';
import { Button, Field, RadioList, type RadioOption, Segments, Select } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { addInterest, type Draft, removeInterest } from '../draft.ts';
import { AGES, type Audience, LOCATIONS } from './audience.ts';
import { Section } from './Section.tsx';

const MODES: RadioOption<Audience['audienceMode']>[] = [
  {
    value: 'default',
    icon: Sparkles,
    label: 'Default audience (Kelumi chooses for you)',
    hint: 'Optimized automated machine-learning targeting',
  },
  { value: 'custom', icon: SlidersHorizontal, label: 'Custom', hint: 'Select specific locations, ages, and interests' },
];

/**
 * Switching back to the default mode unmounts the custom controls, but the handler writes
 * audienceMode alone. Location, age, interests and a half-typed interest stay in the draft and
 * show again when custom is chosen once more.
 */
export function AudienceSection({ draft }: { draft: Draft }) {
  const mode = useStore(draft, (state) => state.audienceMode);
  return (
    <Section title="Define your audience">
      <RadioList
        label="Audience"
        options={MODES}
        value={mode}
        onChange={(audienceMode) => draft.set({ audienceMode })}
        className="rounded-card bg-ground"
      />
      {mode === 'custom' && <CustomAudience draft={draft} />}
    </Section>
  );
}

function CustomAudience({ draft }: { draft: Draft }) {
  const { location, age } = useStore(draft, (state) => ({ location: state.location, age: state.age }));
  return (
    <div className="surface mt-2 flex flex-col gap-5 p-4">
      <Select label="Locations" options={LOCATIONS} value={location} onChange={(next) => draft.set({ location: next })} />
      <Segments label="Age Bracket" showLabel options={AGES} value={age} onChange={(next) => draft.set({ age: next })} />
      <Interests draft={draft} />
    </div>
  );
}

function Interests({ draft }: { draft: Draft }) {
  const { interests, newInterest } = useStore(draft, (state) => ({ interests: state.interests, newInterest: state.newInterest }));
  // Enter in the field and the Add button both arrive here as a form submit. Without
  // preventDefault the browser would submit the form itself and reload the page. addInterest gets
  // no text argument, because each keystroke has already put newInterest into the draft.
  const add = (event: SubmitEvent) => {
    event.preventDefault();
    addInterest(draft);
  };
  return (
    <div className="grid grid-cols-1 gap-3">
      <form onSubmit={add} className="flex flex-wrap items-end gap-2">
        <Field
          label="Target Interests"
          placeholder="Add interest (e.g. Fashion, Tech)"
          autoComplete="off"
          value={newInterest}
          onChange={(text) => draft.set({ newInterest: text })}
          className="grow basis-70"
        />
        <Button type="submit" className="h-13 grow bg-raised">
          Add
        </Button>
      </form>
      <WordTags words={interests} onRemove={(interest) => removeInterest(draft, interest)} />
    </div>
  );
}
