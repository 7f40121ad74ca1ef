/*
 * Connects one academy visit to the screen. The visit's store drives the button labels, the clock
 * and the pause, while the saved progress feeds the badge. Input goes the other way: movement and
 * the main button go straight to the academy, the drill button goes through its double-tap guard,
 * and the panels receive the whole academy.
 */
import { useState } from 'react';
import { useStore } from '#/services/lib/index.ts';
import { GameControls } from '../story/GameControls.tsx';
import { StoryFrame, type StoryProps } from '../story/StoryFrame.tsx';
import { openAcademy } from './academy.ts';
import { createGrounds } from './grounds/createGrounds.ts';
import { BaseInstructions } from './hud/BaseInstructions.tsx';
import { DrillClock } from './hud/DrillClock.tsx';
import { ProgressBadge } from './hud/ProgressBadge.tsx';
import { ExamPanel } from './panels/ExamPanel.tsx';
import { ExhibitPanel } from './panels/ExhibitPanel.tsx';
import { ScenarioPanel } from './panels/ScenarioPanel.tsx';
import { isPanelOpen, promptOf, toggleDrill } from './rules/visit.ts';
import type { MilitaryState } from './state.ts';

/** A cadet's day at a military academy: drill, exhibits, an exam and a convoy to command. */
export default function MilitaryAcademyGame({ progress, onBackToHub }: StoryProps<MilitaryState>) {
  // The initialiser runs on the first render only, so re-rendering keeps the same visit. A
  // different progress store passed in later would not reopen it.
  const [academy] = useState(() => openAcademy(progress));
  const state = useStore(progress, (current) => current);
  // The academy sets a new visit object on every frame, so these three pick out plain values that
  // stay equal between frames, rather than the visit itself.
  const label = useStore(academy.visit, (visit) => promptOf(visit).label);
  const isDrilling = useStore(academy.visit, ({ drill }) => drill.isRunning);
  const isPaused = useStore(academy.visit, isPanelOpen);
  return (
    <StoryFrame
      title="Military Cadet Sim"
      label="The academy's training grounds"
      createWorld={() => createGrounds(academy)}
      onBackToHub={onBackToHub}
      status={isDrilling ? <DrillClock visit={academy.visit} /> : <ProgressBadge progress={state} />}
    >
      {!isDrilling && <BaseInstructions />}
      <GameControls
        onMove={academy.move}
        onAction={academy.mainAction}
        actionLabel={label}
        actionAvailable
        onSecondaryAction={() => academy.tap(toggleDrill)}
        secondaryLabel={isDrilling ? 'Abort Drill' : 'Start Agility Drill'}
        paused={isPaused}
      />
      <ExhibitPanel {...academy} />
      <ExamPanel {...academy} />
      <ScenarioPanel {...academy} />
    </StoryFrame>
  );
}
