/*
 * Shows the convoy scenario in a dialog, in one of two states. Without an outcome it lists the
 * dispatch and a button for each course, and a click sends `commandConvoy` with that course
 * through `tap`. With an outcome it shows the verdict instead, and the action that confirms it.
 */
import { Button, Dialog, useLast } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Academy } from '../academy.ts';
import { CHOICES, type Course, DISPATCH } from '../rules/convoy.ts';
import { COMMANDANT } from '../rules/places.ts';
import { closePanel, commandConvoy, confirmReport } from '../rules/visit.ts';
import { ChoiceButton } from './ChoiceButton.tsx';

/**
 * `Object.keys` is typed as plain strings, hence the cast. The keys keep the order in which
 * `CHOICES` declares them, so the buttons read 1 ridge, 2 perimeter, 3 cross, and reordering the
 * object renumbers them.
 */
const COURSES = Object.keys(CHOICES) as Course[];

export function ScenarioPanel({ visit, tap }: Academy) {
  const isOpen = useStore(visit, ({ scenario }) => scenario.isOpen);
  const outcome = useLast(useStore(visit, ({ scenario }) => scenario.outcome));
  return (
    <Dialog
      open={isOpen}
      onClose={() => tap(closePanel)}
      size="wide"
      eyebrow={<p className="mb-1 pr-10 text-sm font-bold text-amber">{COMMANDANT.name}</p>}
      title="Tactical Convoy Scenario"
      closeLabel="Close"
      actions={
        outcome && (
          <Button variant="accent" onClick={() => tap(confirmReport)}>
            Confirm Command Report
          </Button>
        )
      }
    >
      {outcome ? (
        <p role="status" className="text-lg text-white">
          {outcome}
        </p>
      ) : (
        <>
          {DISPATCH.map((paragraph) => (
            <p key={paragraph} className="mb-2">
              {paragraph}
            </p>
          ))}
          <div className="mt-4 grid gap-2">
            {COURSES.map((course, index) => (
              <ChoiceButton key={course} number={index + 1} onClick={() => tap((state) => commandConvoy(state, course))}>
                {CHOICES[course].course}
              </ChoiceButton>
            ))}
          </div>
        </>
      )}
    </Dialog>
  );
}
