/*
 * Renders the questions that a new user answers before the profile is set up, from mood and name
 * to interests and a promise. Each step writes its answer into the flow and calls advance, which
 * gets nothing but the flow. The promise step calls submit instead, and Submitting then shows
 * either the progress or the error. Since the answers stay in the flow, a failed setup can be
 * tried again without asking for them anew.
 */
import { CircleAlert, HeartHandshake } from 'lucide-react';
import { type ReactNode, useEffect } from 'react';
import { handleHint } from '#/client/common/handleHint.ts';
import { Button, Chips, ErrorBox, Field, RadioList, Spinner } from '#/client/kit/index.ts';
import { cleanHandle } from '#/shared/handle.ts';
import { isAdultBirthDate, RegistrationDetailsFields } from '../RegistrationDetailsFields.tsx';
import { CREATOR_INTEREST_OPTIONS, FUTURE_DIRECTION_OPTIONS, INTEREST_OPTIONS, WUMBLE_PICTURES } from './content.ts';
import { changeHandle, firstName, lacksDetails, submit } from './finish.ts';
import { advance, type Flow, type Mood } from './flow.ts';
import { StepLayout, type StepProps, useFlow } from './parts.tsx';

/**
 * The text is both the button's label and the stored value, and it picks the entry in
 * MOOD_RESPONSES. The order here is the order of the buttons.
 */
const MOODS: [Mood, string][] = [
  ['Happy', '😊'],
  ['Sad', '😔'],
  ['Just there', '😐'],
];

/**
 * Has no separate button to continue, since choosing a mood also moves on.
 */
export function MoodStep({ flow }: StepProps) {
  const { error } = useFlow(flow);
  // Setting `src` starts the download even though the images are never added to the page. The
  // empty dependency list keeps this to the first mount and not each render.
  useEffect(() => {
    // Preloads the mascot's images, so that they show at once on later steps.
    for (const source of Object.values(WUMBLE_PICTURES)) new Image().src = source;
  }, []);
  // The mood has to be stored before advance is called, because the next step chooses its reply by
  // it.
  const choose = (mood: Mood) => {
    flow.set({ mood });
    advance(flow);
  };
  return (
    <StepLayout heading="Hey! How are you doing?" text="Wumble wants to check in on you before you dive into Kelumi.">
      <div className="grid gap-3">
        <ErrorBox>{error}</ErrorBox>
        {MOODS.map(([mood, emoji]) => (
          <Button key={mood} size="large" fullWidth onClick={() => choose(mood)}>
            {emoji} {mood}
          </Button>
        ))}
      </div>
    </StepLayout>
  );
}

/**
 * Typed by Mood, so a mood added to the type does not compile until it has a reply here.
 */
const MOOD_RESPONSES: Record<Mood, { heading: string; text: ReactNode; button: string }> = {
  Happy: {
    heading: 'Yesss! I like that energy 😂❤️',
    text: 'I hope we get to have plenty of good moments together.',
    button: "Nice! Let's continue",
  },
  Sad: {
    heading: "Ahh… I'm sorry you're feeling that way. ❤️",
    text: "I hope today gets a little lighter for you. If you can, talk to someone you trust and don't carry everything alone.",
    button: 'Thank you, Wumble',
  },
  'Just there': {
    heading: 'Fair enough 😂',
    text: 'Sometimes "just there" is a whole mood, and you don\'t even know why you feel like that. Whatever today looks like, I hope it gets a little better than it started.',
    button: "Fair enough, let's go",
  },
};

/**
 * Answers the mood chosen in the step before. The emergency advice appears for 'Sad' alone, above
 * the button, so that it is seen before moving on.
 */
export function MoodResponse({ flow }: StepProps) {
  const { mood } = useFlow(flow);
  // If no mood has been chosen, the reply for 'Happy' is used.
  const { heading, text, button } = MOOD_RESPONSES[mood ?? 'Happy'];
  return (
    <StepLayout heading={heading} text={text}>
      {mood === 'Sad' && (
        <>
          <p className="surface flex items-start gap-3 p-4 text-sm">
            <HeartHandshake aria-hidden size={20} className="shrink-0 text-red-soft" />
            <span>
              If you are in immediate danger or feel like hurting yourself, please reach out to emergency services (call <b>112</b> in
              Nigeria) or go to the nearest hospital right away. You are not alone.
            </span>
          </p>
          <p className="text-center text-balance">For now, I'll try my best to put a little smile on your face today. ❤️</p>
        </>
      )}
      <Button variant="accent" size="large" fullWidth onClick={() => advance(flow)}>
        {button}
      </Button>
    </StepLayout>
  );
}

/**
 * Asks for the name, and for a handle or the birth date and gender where the flow calls for them.
 * A name that is not blank is enough to continue unless the details are shown; then an adult birth
 * date and a gender are required as well. The button is disabled until that holds, so the form
 * does not have to explain what is missing.
 */
export function NameStep({ flow }: StepProps) {
  // Kept whole, because lacksDetails needs the state and not single fields.
  const state = useFlow(flow);
  const { name, handle, showsHandleField, birthDate, gender } = state;
  const showsDetailsFields = lacksDetails(state);
  return (
    <StepLayout
      eyebrow="By the way, I'm Wumble"
      heading="What's your name?"
      text="I would love to know you."
      onSubmit={() => advance(flow)}
    >
      <Field
        label="Your Name"
        placeholder="e.g. Amara Okafor"
        autoComplete="name"
        autoFocus
        value={name}
        onChange={(text) => flow.set({ name: text })}
      />
      {showsHandleField && (
        <Field
          label="Username"
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          start={<span className="text-muted">@</span>}
          value={handle}
          hint={handleHint(handle)}
          onChange={(text) => flow.set({ handle: cleanHandle(text) })}
        />
      )}
      {showsDetailsFields && (
        <RegistrationDetailsFields
          birthDate={birthDate}
          onBirthDateChange={(text) => flow.set({ birthDate: text })}
          gender={gender}
          onGenderChange={(chosen) => flow.set({ gender: chosen })}
        />
      )}
      <Button
        type="submit"
        variant="accent"
        size="large"
        fullWidth
        disabled={!name.trim() || (showsDetailsFields && !(isAdultBirthDate(birthDate) && gender))}
      >
        Continue
      </Button>
    </StepLayout>
  );
}

/**
 * The parts of the flow that hold a list of chosen options. The two helpers below take one of
 * these names as `of`, which lets several steps share them.
 */
type Selection = 'interests' | 'futureDirection' | 'creatorInterests';

/**
 * These questions are optional, so the button works without a choice. Both labels call the same
 * advance; skipping just leaves the list empty.
 */
function ContinueOrSkip({ flow, of }: { flow: Flow; of: Selection }) {
  const isSelected = useFlow(flow)[of].length > 0;
  return (
    <div className="wumble-foot">
      <Button variant={isSelected ? 'accent' : 'soft'} size="large" fullWidth onClick={() => advance(flow)}>
        {isSelected ? 'Continue' : 'Skip'}
      </Button>
    </div>
  );
}

/**
 * The option's text is also its value, so rewording an option changes what is stored for it.
 */
const asChoices = (options: string[]) => options.map((option) => ({ value: option, label: option }));

/**
 * Reads and writes the list named by `of`. The computed key turns a choice of interests into {
 * interests: chosen } and leaves the other lists alone.
 */
function OptionChips({ flow, of, options, label }: { flow: Flow; of: Selection; options: string[]; label: string }) {
  return (
    <Chips
      multiple
      wrap
      variant="accent"
      label={label}
      options={asChoices(options)}
      value={useFlow(flow)[of]}
      onChange={(chosen) => flow.set({ [of]: chosen })}
      className="*:grow *:justify-center *:px-3 *:ring-1 *:ring-white/10 *:ring-inset"
    />
  );
}

/**
 * The chips and the button must be given the same `of`; otherwise the button would say Skip
 * although something had been chosen.
 */
export function Interests({ flow }: StepProps) {
  const { name } = useFlow(flow);
  return (
    <StepLayout
      heading={`Okay ${firstName(name)}, tell me what you're into!`}
      text="Pick your favorite interests. Wumble will celebrate you accordingly!"
    >
      <OptionChips flow={flow} of="interests" options={INTEREST_OPTIONS} label="Interests" />
      <ContinueOrSkip flow={flow} of="interests" />
    </StepLayout>
  );
}

/**
 * Allows several answers, so `futureDirection` is a list like the other selections. RadioList
 * hands over the complete new list, which replaces the old one.
 */
export function FutureDirection({ flow }: StepProps) {
  return (
    <StepLayout heading="What brings you to Kelumi?" text="There are no wrong answers. Tell me what feels right.">
      <RadioList
        multiple
        label="What brings you to Kelumi?"
        options={asChoices(FUTURE_DIRECTION_OPTIONS)}
        value={useFlow(flow).futureDirection}
        onChange={(futureDirection) => flow.set({ futureDirection })}
      />
      <ContinueOrSkip flow={flow} of="futureDirection" />
    </StepLayout>
  );
}

/**
 * Built like Interests but stored under its own key, so the two choices do not overwrite each
 * other.
 */
export function CreatorInterests({ flow }: StepProps) {
  return (
    <StepLayout heading="What kind of content do you want to create?" text="Wumble will give you creator tools tailored to your craft.">
      <OptionChips flow={flow} of="creatorInterests" options={CREATOR_INTEREST_OPTIONS} label="Content" />
      <ContinueOrSkip flow={flow} of="creatorInterests" />
    </StepLayout>
  );
}

/**
 * The last question, and the point where the setup request starts. Unlike the selections it cannot
 * be skipped: the button needs more than spaces. The field has several rows, where Enter starts a
 * new line, so sending is left to the button.
 */
export function PromiseStep({ flow }: StepProps) {
  const { promise } = useFlow(flow);
  return (
    <StepLayout heading="A promise to myself" text="Where do you want to be in the next 3 years?">
      <Field
        label="Where do you want to be in the next 3 years?"
        labelHidden
        rows={3}
        placeholder="Write where you want to be in the next 3 years..."
        autoFocus
        value={promise}
        onChange={(text) => flow.set({ promise: text })}
      />
      <Button variant="accent" size="large" fullWidth disabled={!promise.trim()} onClick={() => submit(flow)}>
        I am never giving up on myself
      </Button>
    </StepLayout>
  );
}

/**
 * Sends nothing when it appears, because submit was already called by the promise step. The error
 * alone decides what is shown: without one there is a spinner, and with one the two ways to go on.
 */
export function Submitting({ flow }: StepProps) {
  const { error } = useFlow(flow);
  if (!error) {
    return (
      <StepLayout heading="Welcoming you to Kelumi..." text="Wumble is setting up your profile and celebration.">
        <div className="grid grow justify-center py-4 text-amber">
          <Spinner size={36} label="Welcoming you to Kelumi" />
        </div>
      </StepLayout>
    );
  }
  // Try Again repeats submit with the answers still in the flow, while Change Handle is for when
  // the handle is the problem. The alert role makes screen readers announce the message, which
  // replaces the spinner without any action by the user.
  return (
    <StepLayout
      heading={
        <span className="inline-flex items-center gap-2.5">
          <CircleAlert aria-hidden size={26} className="text-red-soft" />
          Setup Paused
        </span>
      }
      text={<span role="alert">{error}</span>}
    >
      <div className="flex gap-3 *:flex-1 *:px-4">
        <Button size="large" onClick={() => changeHandle(flow)}>
          Change Handle
        </Button>
        <Button variant="accent" size="large" onClick={() => submit(flow)}>
          Try Again
        </Button>
      </div>
    </StepLayout>
  );
}
