import { SlidersHorizontal, Sparkles, X } from 'lucide-react';
import type { SubmitEvent } from 'react';
import { Button, Chips, Field, RadioList, type RadioOption, Select } from '#/client/kit/index.ts';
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
    <div className="mt-2 flex flex-col gap-5 rounded-media bg-card p-4 ring-1 ring-hairline ring-inset">
      <Select label="Locations" options={LOCATIONS} value={location} onChange={(next) => draft.set({ location: next })} />
      <Chips
        label="Age Bracket"
        showLabel
        options={AGES}
        value={age}
        onChange={(next) => draft.set({ age: next })}
        variant="accent"
        className="*:flex-1 *:justify-center [&>[aria-pressed=false]]:bg-raised"
      />
      <Interests draft={draft} />
    </div>
  );
}

function Interests({ draft }: { draft: Draft }) {
  const { interests, newInterest } = useStore(draft, (state) => ({ interests: state.interests, newInterest: state.newInterest }));
  const add = (event: SubmitEvent) => {
    event.preventDefault();
    addInterest(draft);
  };
  return (
    <div>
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
      <ul className="mt-3 flex flex-wrap gap-2">
        {interests.map((interest) => (
          <li key={interest} className="flex h-9 max-w-full items-center rounded-full bg-amber/12 pl-3.5 text-sm font-semibold text-amber">
            <span className="truncate">{interest}</span>
            <button
              type="button"
              aria-label={`Remove ${interest}`}
              onClick={() => removeInterest(draft, interest)}
              className="touch-target grid size-9 shrink-0 place-items-center rounded-full"
            >
              <X aria-hidden size={15} />
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}
