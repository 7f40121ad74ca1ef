/*
 * Plays the hearing as three stages in one dialog, each with a single button that leads on. The
 * stage belongs to the visit and changes when an action's outcome carries a new one. Closing the
 * dialog doesn't touch it, and neither does opening it.
 */
import { Gavel, Scale } from 'lucide-react';
import { Button, Dialog, IconDisc } from '#/client/kit/index.ts';
import { useSinglePresses } from '../../story/useSinglePresses.ts';
import { type Action, close, type HearingStage } from '../rules/actions.ts';
import { receiveVerdict, tenderEvidence } from '../rules/investigation.ts';

interface HearingPanelProps {
  /**
   * Separate from the stage, which keeps its value while the dialog is closed.
   */
  open: boolean;
  /**
   * Comes from the visit, so it is back at 0 when the player leaves the game and returns, whatever
   * the saved progress says.
   */
  stage: HearingStage;
  run(action: Action): void;
}

/** Once begun, the hearing can only go on to its verdict. */
export function HearingPanel({ open, stage, run }: HearingPanelProps) {
  // False while closed, otherwise the stage. The value therefore changes on opening too, from
  // false to 0, and not just between stages.
  const singlePresses = useSinglePresses(open && stage);
  // Unlocks both ways out together: the dialog becomes dismissible and gets its close button.
  const isOver = stage === 2;
  // Shared by the dialog and the last button, so both end the hearing the same way.
  const leave = () => run(close);
  return (
    <Dialog
      open={open}
      onClose={leave}
      dismissible={isOver}
      title="Arbitration Hearing Chamber"
      closeLabel={isOver ? 'Close' : undefined}
      size="wide"
      eyebrow={<IconDisc icon={Scale} className="mb-4" />}
    >
      <p className="text-sm text-muted">Presiding: Hon. Arbitrator Halima Yusuf-Cole</p>
      <div aria-live="polite" {...singlePresses} className="mt-4 flex flex-col gap-4">
        {stage === 0 && (
          <>
            <blockquote className="rounded-card rounded-tl-tail bg-raised px-4 py-3 text-white">
              “Tola Adebanwo. It is alleged that you breached the escrow rules of the Sound Yard fund and disappeared on the Thursday night.
              I have read four thousand comments on the matter. Not one had an exhibit attached. Are you ready to present the record?”
            </blockquote>
            <Choice onClick={() => run(tenderEvidence)}>Tender Evidence Dossier (CCTV, Escrow & Ride Log)</Choice>
          </>
        )}
        {stage === 1 && (
          <>
            <p>
              The arbitrator and the opposing counsel go through the café footage, the ride’s GPS record and the escrow audit. The opposing
              counsel asks for water. Then for more water.
            </p>
            <div className="rounded-card bg-amber/10 px-4 py-3 ring-1 ring-amber/30">
              <h3 className="text-sm font-extrabold text-amber">Ruling Assessment:</h3>
              <p className="mt-1 text-white">
                The accuser’s timeline is impossible. The alibi stands on three independent digital sources. The escrow is accounted for, to
                the last naira.
              </p>
            </div>
            <Choice onClick={() => run(receiveVerdict)}>Receive Official Retraction Order & Vindication</Choice>
          </>
        )}
        {isOver && (
          <>
            <div className="surface glow px-4 py-6 text-center">
              <Gavel aria-hidden size={36} className="mx-auto text-amber" />
              <h3 className="mt-3 text-2xl font-extrabold text-white">Full Vindication Granted</h3>
              <p className="mt-2">
                Your reputation is restored to 98%, and the trend has turned in your favour. The same people who wrote “I always knew” are
                writing “I always knew”.
              </p>
            </div>
            <Choice onClick={leave}>Return to Metropolis</Choice>
          </>
        )}
      </div>
    </Dialog>
  );
}

/** Each stage replaces the button that led to it. */
const takeFocus = (button: HTMLButtonElement | null) => button?.focus();

/**
 * The ref callback must be one constant function. React calls it when the button appears, whereas
 * a function created during render would be called again after each render and pull the focus
 * back. The stages are separate children of the dialog, so going from one to the next mounts a new
 * button, which then takes the focus. The overridden height and wrapping make room for long labels
 * on narrow screens.
 */
const Choice = ({ onClick, children }: { onClick(): void; children: string }) => (
  <Button ref={takeFocus} variant="accent" fullWidth onClick={onClick} className="h-auto min-h-13 py-2.5 whitespace-normal!">
    {children}
  </Button>
);
