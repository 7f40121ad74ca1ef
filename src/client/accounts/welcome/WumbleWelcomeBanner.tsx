/*
 * Presents the welcome flow one step at a time, in a modal sheet or, for a guest's profile tab, in
 * a non-modal panel. Opening it runs open, which picks the step from the auth state; later auth
 * changes reach the flow through syncWithAuth. The step views receive the flow and host and change
 * the flow, and the new state comes back through useFlow to choose the view, the picture and the
 * back button.
 */
import './welcome.css';
import { ChevronLeft } from 'lucide-react';
import { type ComponentType, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { Button, Sheet, useBackGesture } from '#/client/kit/index.ts';
import { useAuth } from '#/services/auth/authService.ts';
import { focusText } from '#/services/lib/index.ts';
import { Celebration } from './Celebration.tsx';
import { ForgottenPassword, GuestChoice, Login, OwnAccount, OwnPassword, RegisterEntry } from './EntrySteps.tsx';
import { canGoBack, createFlow, goBack, type Host, isInProgress, mascotFor, open, type Step, syncWithAuth } from './flow.ts';
import { Mascot } from './Mascot.tsx';
import {
  CreatorInterests,
  FutureDirection,
  Interests,
  MoodResponse,
  MoodStep,
  NameStep,
  PromiseStep,
  Submitting,
} from './OnboardingSteps.tsx';
import { type StepProps, useFlow } from './parts.tsx';

/**
 * Typed over Step, so a step added in flow.ts needs a view here before this compiles.
 */
const STEPS: Record<Step, ComponentType<StepProps>> = {
  guest_choice: GuestChoice,
  register_entry: RegisterEntry,
  login: Login,
  password_reset: ForgottenPassword,
  own_account: OwnAccount,
  own_password: OwnPassword,
  mood: MoodStep,
  mood_response: MoodResponse,
  name: NameStep,
  interests: Interests,
  future_direction: FutureDirection,
  creator_interests: CreatorInterests,
  promise: PromiseStep,
  submitting: Submitting,
  celebration: Celebration,
};

const TITLE = 'Welcome to Kelumi';
const BACKGROUND = <div className="wumble-backdrop" />;

/** The non-modal variant for a guest's profile tab, which leaves the bottom bar usable. */
function GuestPanel({ children }: { children: ReactNode }) {
  // The wrapper ignores pointer events and the section accepts them again, so taps on the dimmed
  // area reach the page behind.
  return (
    <div className="pointer-events-none fixed inset-x-0 top-0 bottom-[calc(env(safe-area-inset-bottom)+3.625rem)] z-20 flex items-end justify-center bg-black/55">
      <section
        ref={focusText}
        aria-label={TITLE}
        className="pointer-events-auto relative isolate flex h-[min(85dvh,100%-0.75rem)] w-full max-w-column overflow-hidden rounded-t-sheet text-soft transition duration-300 ease-out starting:translate-y-full"
      >
        {BACKGROUND}
        <div aria-hidden className="absolute top-2.5 left-1/2 z-1 h-1 w-10 -translate-x-1/2 rounded-full bg-white/20" />
        <div className="relative mt-4.5 flex-1 overflow-y-auto overscroll-contain px-5 pb-(--foot-edge) [--foot-edge:2rem]">{children}</div>
      </section>
    </div>
  );
}

interface WumbleWelcomeBannerProps extends Omit<Host, 'mode'> {
  isOpen: boolean;
  /** "guest_profile" when a guest opened the profile tab. */
  initialMode?: Host['mode'];
}

/** The sheet for sign-up, sign-in and onboarding, presented by the mascot Wumble. */
export default function WumbleWelcomeBanner({ isOpen, initialMode = 'default', onClose }: WumbleWelcomeBannerProps) {
  const host: Host = { mode: initialMode, onClose };
  // createFlow is passed uncalled, so later renders do not build another flow. The flow lives as
  // long as this component, even while the sheet is closed.
  const [flow] = useState(createFlow);
  const state = useFlow(flow);
  const { status, user, error, pendingProviderRegistrationCode } = useAuth();
  // An account being onboarded keeps the sheet up whatever isOpen says: with isOpen false, a set
  // user on the name step still gives true. isDone ends both cases.
  const isVisible = (isOpen && !state.isDone) || isInProgress(state);

  // open rebuilds the state from EMPTY for guests and new users, so calling it during onboarding
  // or a request would lose the answers or the busy mark.
  const begin = useEffectEvent(() => {
    if (!isInProgress(flow.get()) && !flow.get().busy) open(flow, host);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the mode can change while the sheet is open, from the profile tab to another
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the initial register_entry step can be
    // replaced before it shows.
    if (isOpen) begin();
  }, [isOpen, initialMode]);

  // syncWithAuth returns early while busy is set. That is why busy is among the effect's
  // dependencies: clearing it repeats the check and catches auth changes that came during the
  // request.
  const sync = useEffectEvent(() => {
    if (isVisible) syncWithAuth(flow, host);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: re-runs whenever the auth state changes
  useEffect(() => sync(), [status, user?.id, error, pendingProviderRegistrationCode, state.busy]);

  // The flow keeps its step when the sheet closes, so hasPrevious can stay true while hidden; the
  // gesture therefore also depends on isVisible.
  const hasPrevious = canGoBack(state, host);
  const showPrevious = () => goBack(flow, host);
  useBackGesture(isVisible && hasPrevious, showPrevious);

  const StepView = STEPS[state.step];
  const isCompact = state.step === 'register_entry';
  const content = (
    <div data-wumble className="relative flex min-h-full flex-col">
      {hasPrevious && (
        <Button
          variant="quiet"
          size="small"
          icon={ChevronLeft}
          aria-label="Go back"
          onClick={showPrevious}
          className={isCompact ? '-ml-3 self-start' : 'absolute top-0 -left-3 z-1'}
        >
          Back
        </Button>
      )}
      <Mascot picture={mascotFor(state)} compact={isCompact} />
      <StepView key={state.step} flow={flow} host={host} />
    </div>
  );
  // The celebration uses the modal sheet even in guest mode. enterKelumi leaves the step there and
  // sets isDone, so the sheet stays mounted with a false open flag, whereas the panel is simply
  // not rendered.
  if (initialMode === 'guest_profile' && state.step !== 'celebration') {
    return isVisible && <GuestPanel>{content}</GuestPanel>;
  }
  return (
    <Sheet open={isVisible} onClose={onClose} size="large" dismissible="never" title={TITLE} titleHidden background={BACKGROUND}>
      {content}
    </Sheet>
  );
}
