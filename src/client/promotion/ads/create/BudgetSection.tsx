/*
 * Edits the daily budget and the duration of a custom campaign, both held in the draft. The budget
 * has two editors for one value: a slider, and a text field that replaces the amount button while
 * isEditing is true. The field mirrors each keystroke into the draft, so the slider and the price
 * text follow while the user types. The button at the end leaves this view by setting the draft's
 * mode to 'pack'.
 */
import { Pencil } from 'lucide-react';
import { useState } from 'react';
import { Button, Field, RangeRow } from '#/client/kit/index.ts';
import { formatNaira, useStore } from '#/services/lib/index.ts';
import type { Draft } from '../draft.ts';
import { MAX_DAYS, MIN_DAILY_BUDGET, parseBudget } from '../pricing.ts';
import { Section } from './Section.tsx';

/**
 * Limits the slider only. The typed field has its own max of 50,000, so a budget above 15,000 is
 * entered by typing.
 */
const MAX_SLIDER_BUDGET = 15_000;
const BUDGET_STEP = 100;

/**
 * Hidden from assistive technology because RangeRow already receives the value as valueText. The
 * marks double as React keys, so they must differ within one scale. They are literal strings and
 * have to be edited by hand when a slider's limits change.
 */
const Scale = ({ marks }: { marks: string[] }) => (
  <span aria-hidden className="flex justify-between text-xs tabular-nums">
    {marks.map((mark) => (
      <span key={mark}>{mark}</span>
    ))}
  </span>
);

/**
 * React calls a ref callback with the element on mount and with null on unmount, hence the
 * optional chaining. It must stay outside the component: an inline function would be new on each
 * render and run again after each keystroke, selecting the text so that the next digit replaced
 * it.
 */
const selectText = (input: HTMLInputElement | null): void => {
  input?.focus();
  input?.select();
};

/** Keeps the text as typed: on the way to 1200, the "1" must not turn into the minimum. */
function BudgetField({ draft, onClose }: { draft: Draft; onClose(): void }) {
  // Reads the draft once, on mount. BudgetSection mounts the field anew for each edit, so it opens
  // with the current budget.
  const [text, setText] = useState(() => String(draft.get().dailyBudget));
  // Stores the raw text for display and the parsed number for the draft. Closing therefore has
  // nothing left to commit, and blur and Enter can share onClose.
  const type = (typed: string) => {
    setText(typed);
    draft.set({ dailyBudget: parseBudget(typed) });
  };
  return (
    <Field
      label="Daily budget in naira"
      labelHidden
      type="number"
      inputMode="numeric"
      min={MIN_DAILY_BUDGET}
      max={50_000}
      step={BUDGET_STEP}
      value={text}
      onChange={type}
      onBlur={onClose}
      onKeyDown={({ key }) => key === 'Enter' && onClose()}
      ref={selectText}
      start={<span aria-hidden>₦</span>}
      variant="pill"
      className="w-40"
    />
  );
}

export function BudgetSection({ draft }: { draft: Draft }) {
  const { dailyBudget, days } = useStore(draft, (state) => ({ dailyBudget: state.dailyBudget, days: state.days }));
  const [isEditing, setEditing] = useState(false);
  const perDay = `${formatNaira(dailyBudget, { exact: true })} Per day`;
  return (
    <Section title="Set budget and duration">
      <div className="surface flex flex-col gap-5 p-4">
        <div>
          <RangeRow
            label="Budget"
            min={MIN_DAILY_BUDGET}
            max={MAX_SLIDER_BUDGET}
            step={BUDGET_STEP}
            value={dailyBudget}
            valueText={perDay}
            onChange={(value) => draft.set({ dailyBudget: value })}
            end={
              isEditing ? (
                <BudgetField draft={draft} onClose={() => setEditing(false)} />
              ) : (
                <button
                  type="button"
                  onClick={() => setEditing(true)}
                  className="flex min-h-11 items-center gap-2 rounded-full font-bold text-amber tabular-nums"
                >
                  {perDay}
                  <Pencil role="img" aria-label="Edit" size={15} />
                </button>
              )
            }
            hint={<Scale marks={['₦500.00', '₦7,500.00', '₦15,000.00']} />}
          />
          <p className="mt-4 rounded-card bg-white/4 px-3.5 py-3 text-sm">
            <strong className="font-bold text-white">Reminder: </strong>
            Campaigns with similar goals consistently perform better when the budget meets or exceeds ₦3,779.00.
          </p>
        </div>
        <RangeRow
          label="Duration"
          min={1}
          max={MAX_DAYS}
          value={days}
          valueText={`${days} days`}
          onChange={(value) => draft.set({ days: value })}
          hint={<Scale marks={['1 day', '15 days', '30 days']} />}
        />
      </div>
      <Button fullWidth onClick={() => draft.set({ mode: 'pack' })} className="mt-3">
        Choose a promotion pack
      </Button>
    </Section>
  );
}
