/*
 * Runs one story on top of a walkable 3D district. Progress lives in the store handed in by the
 * hub, while the open panel, the conversation and the hearing stage are a visit that ends with
 * this component. The status bar, the panels and the action button all send their actions through
 * `run`, which applies the outcome to both. The district works outside React: it reports a prompt
 * when there is something to do, and takes walking directions through a ref.
 */
import { Target } from 'lucide-react';
import { useRef, useState } from 'react';
import { notify, usePoll, useStore } from '#/services/lib/index.ts';
import { GameControls } from '../story/GameControls.tsx';
import { StoryFrame, type StoryProps } from '../story/StoryFrame.tsx';
import { DialoguePanel } from './panels/DialoguePanel.tsx';
import { DossierPanel } from './panels/DossierPanel.tsx';
import { HearingPanel } from './panels/HearingPanel.tsx';
import { PhonePanel } from './panels/PhonePanel.tsx';
import { type Action, NEW_VISIT, open, visitAfter } from './rules/actions.ts';
import { type InteractionPrompt, objectiveOf } from './rules/investigation.ts';
import { StatusBar } from './StatusBar.tsx';
import type { AccusationState } from './state.ts';
import { createDistrict, type District } from './world/district.ts';

/**
 * In milliseconds. It is also about how much walking can be missing from the progress at any
 * moment.
 */
const AUTOSAVE_MS = 6000;

export default function AccusationGame({ progress, onBackToHub }: StoryProps<AccusationState>) {
  const state = useStore(progress, (current) => current);
  const [visit, setVisit] = useState(NEW_VISIT);
  const [prompt, setPrompt] = useState<InteractionPrompt>();
  // Null until the frame has called `createWorld`, hence the optional calls below.
  const district = useRef<District>(null);

  const createWorld = () => {
    const world = createDistrict({
      start: progress.get().playerPos,
      // Reads the store at each call. The rendered `state` would stay as it was when the world was
      // created.
      getTarget: () => objectiveOf(progress.get()).target,
      onPrompt: setPrompt,
    });
    district.current = world;
    return world;
  };

  // The action gets the store's current progress, not the rendered one, so two actions in a row
  // build on each other. An outcome without `state` leaves the progress untouched.
  const run = (action: Action) => {
    const outcome = action(progress.get());
    const { state: next, notice } = outcome;
    if (next) progress.set(next);
    if (notice) notify(notice.text, notice.kind, { subject: 'accusation' });
    setVisit((current) => visitAfter(current, outcome));
  };

  // Walking moves the player only inside the district, so the position has to be fetched. Before
  // the district exists, the saved position is kept.
  usePoll(() => progress.set(({ playerPos }) => ({ playerPos: district.current?.position() ?? playerPos })), AUTOSAVE_MS);

  const { panel, conversation, hearingStage } = visit;
  return (
    <StoryFrame
      title="The Accusation"
      label="A street crossing at dusk, seen from above"
      createWorld={createWorld}
      onBackToHub={onBackToHub}
      status={<StatusBar state={state} run={run} />}
    >
      <section className="glass pointer-events-none mx-3 max-w-80 rounded-card px-3.5 py-2.5 sideways:max-w-none sideways:py-1.5">
        <h2 className="flex items-center gap-1.5 text-xs font-extrabold text-amber sideways:float-left sideways:mr-2">
          <Target aria-hidden size={14} /> Objective
        </h2>
        <p className="mt-0.5 text-sm text-white sideways:mt-0 sideways:text-xs">{objectiveOf(state).text}</p>
      </section>
      <GameControls
        onMove={(vector) => district.current?.walk(vector)}
        onAction={prompt && (() => run(prompt.action))}
        actionLabel={prompt?.label ?? 'Move near NPC'}
        actionAvailable={prompt !== undefined}
        secondaryLabel="In-Game Phone"
        onSecondaryAction={() => run(open('phone'))}
        paused={panel !== null}
      />
      <DialoguePanel open={panel === 'dialogue'} conversation={conversation} run={run} />
      <PhonePanel open={panel === 'phone'} state={state} run={run} />
      <DossierPanel open={panel === 'dossier'} state={state} run={run} />
      <HearingPanel open={panel === 'hearing'} stage={hearingStage} run={run} />
    </StoryFrame>
  );
}
