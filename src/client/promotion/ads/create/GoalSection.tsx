/*
 * Lets the user choose a goal category and then one goal within it, both kept in the draft. A new
 * goal is written directly, whereas a new category goes through selectCategory, which gets the
 * whole entry.
 */
import { Chips, RadioList } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { type Draft, selectCategory } from '../draft.ts';
import { GOAL_CATEGORIES } from './goals.ts';
import { Section } from './Section.tsx';

export function GoalSection({ draft }: { draft: Draft }) {
  const { category, goal } = useStore(draft, (state) => ({ category: state.category, goal: state.goal }));
  // Turns the chip's string back into its entry: 'get_sales' finds the category that starts with
  // product_sales. A value without an entry leaves the draft unchanged.
  const select = (value: string) => {
    const next = GOAL_CATEGORIES.find((entry) => entry.value === value);
    if (next) selectCategory(draft, next);
  };
  return (
    <Section title="Choose your goal" info="Goals configure delivery algorithms to prioritize specific audience actions.">
      <Chips label="Goal category" options={GOAL_CATEGORIES} value={category} onChange={select} className="-mx-4 px-4 *:px-4" />
      <RadioList
        label="Goal"
        options={GOAL_CATEGORIES.find(({ value }) => value === category)?.goals ?? []}
        value={goal}
        onChange={(value) => draft.set({ goal: value })}
        className="mt-3 rounded-card bg-ground"
      />
    </Section>
  );
}
