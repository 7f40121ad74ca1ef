/*
 * Holds what each character says and what the player's answers do. `talkTo` picks the opening by
 * character and works it out from the current progress, so someone who has already helped speaks
 * differently next time. Each answer carries an action, whose outcome may change the progress,
 * show a notice and add a reply with further answers. Nothing here changes state itself: the
 * helpers return copies, and the caller applies them.
 */
import type { AccusationState } from '../state.ts';
import { type Action, close, collect, type DialogueEntry, type DialogueOption, type Outcome, open, shift, testify } from './actions.ts';
import type { StoryNpc } from './cast.ts';
import { EVIDENCE_CATALOG, has, isReadyForHearing } from './evidence.ts';

/**
 * Called without options it gives an empty array, so an entry always has a list to render.
 */
const says = (speaker: string, text: string, ...options: DialogueOption[]): DialogueEntry => ({ speaker, text, options });
/**
 * The action is only stored here and runs when the answer is pressed. Labels must differ within
 * one entry, since the panel uses them as React keys.
 */
const option = (label: string, action: Action): DialogueOption => ({ label, action });

/**
 * The id must be in the catalog, or the notice would read "Acquired: undefined".
 */
const acquired = (evidence: string): Outcome['notice'] => ({ text: `Acquired: ${EVIDENCE_CATALOG[evidence]?.title}`, kind: 'success' });

const SUNNY = 'Sunny Ekpo (Barista)';

/**
 * Works from the inside out: adds the evidence, shifts the mood, then records the statement, each
 * on a copy of the one before. A reputation of 95 ends at 100 and a stress of 5 at 0, because
 * `shift` stops there.
 */
const askForFootage: Action = (state) => ({
  state: testify(shift(collect(state, 'ev_cctv'), { reputation: 10, stress: -8 }), 'barista', 'friendly'),
  notice: acquired('ev_cctv'),
  reply: says(
    SUNNY,
    'I printed it before you finished the sentence. Receipt, 8:15. Camera log, up to 9:30. And one very clear picture of you explaining cryptocurrency to my plant. Carry it go, and carry this puff-puff too. Nobody clears their name on an empty stomach.',
    option('Take the evidence and thank him', close),
  ),
});

/**
 * The blunt question costs 5 stress and earns no evidence yet; that comes with the next answer. A
 * player who closes the sheet before it gets the first opening again, as 'ev_cctv' is still
 * missing. The inner action takes `current`, not the outer `state`, which would bring back older
 * progress. Its null panel closes the conversation.
 */
const askWhyHeWasSilent: Action = (state) => ({
  state: testify(shift(state, { stress: 5 }), 'barista', 'neutral'),
  reply: says(
    SUNNY,
    'With which page? I have forty-one followers, and one of them is the milkman. I typed it two times. Manager said, “Sunday, we sell coffee here, we don’t sell wahala.” I’m not proud of it. But I kept the receipt and the camera log for you. Take them. Abeg.',
    option('Apologise and take the receipt', (current) => ({
      state: collect(current, 'ev_cctv'),
      notice: acquired('ev_cctv'),
      panel: null,
    })),
  ),
});

/**
 * The evidence decides, not the recorded statement, so both ways of getting the footage lead to
 * the same later greeting.
 */
const sunny = (state: AccusationState): DialogueEntry =>
  has(state, 'ev_cctv')
    ? says(
        SUNNY,
        'Relax, the footage is safe. One copy in the office, one in the freezer under the fish. Which hacker will go there? My managers asked about you as well. I told them: if Tola is a thief, then I am the King of Sweden.',
        option('Thank you, Your Majesty.', close),
      )
    : says(
        SUNNY,
        'Tola! Sit down, you look like a generator nobody has serviced. They’re saying you vanished at 9:00 PM with the escrow money. Vanished to where? You were at my counter! You made one flat white last longer than a wedding.',
        option('Can I have the CCTV timestamp log for that night?', askForFootage),
        option('You knew that. So why didn’t you clear my name online?', askWhyHeWasSilent),
      );

const RONKE = 'Ronke Alade (Media Strategist)';

/**
 * Raises only the sentiment: 70 becomes 88, and 90 stops at 100.
 */
const askForStatement: Action = (state) => ({
  state: testify(shift(collect(state, 'ev_deposition'), { socialSentiment: 18 }), 'strategist', 'friendly'),
  notice: acquired('ev_deposition'),
  reply: says(
    RONKE,
    'Signed. Dated. Call logs exported. 8:50 to 9:20, you and me on video, and for most of it I was looking up your nose. I left that out. You owe me lunch, and not the kind that comes in nylon.',
    option('Lunch with cutlery. I promise.', close),
  ),
});

/**
 * Once the deposition is collected, the question that earns it is no longer offered.
 */
const ronke = (state: AccusationState): DialogueEntry =>
  has(state, 'ev_deposition')
    ? says(
        RONKE,
        'Stay calm and drink water. Barrister Ojo files for the hearing, and you post facts or nothing. No quotes about snakes. No black-and-white selfie. Can you manage that for one afternoon?',
        option('Deleting the selfie now.', close),
      )
    : says(
        RONKE,
        'Before you talk: I’ve seen it. #WhereIsTola is number one, above the fuel price. Nothing is ever above the fuel price. So we don’t rant, we don’t cry on Live, and we do not let your cousin “handle” them in the comments. We do this properly.',
        option('Will you sign a deposition about our call that night?', askForStatement),
      );

const OJO = 'Barrister Ojo';

/**
 * Returns no `state`, so asking is free and can be repeated.
 */
const askWhatIsMissing: Action = () => ({
  reply: says(
    OJO,
    'Three items, and no poetry. The café’s CCTV log, which the barista has. Your ride telemetry. And the escrow audit. Those last two are at your own apartment, on the desk, where I expect they are holding up a plate.',
    option('It’s a clean plate, sir. Mostly.', close),
  ),
});

/**
 * Readiness chooses both the closing remark and the second answer, so the hearing is offered only
 * when the remark fits it. The answers that open a panel replace the dialogue with it.
 */
function ojo(state: AccusationState): DialogueEntry {
  const count = state.evidenceCollected.length;
  // Gives "0 pieces", "1 piece" and "2 pieces of evidence".
  const pieces = `${count} ${count === 1 ? 'piece' : 'pieces'} of evidence`;
  const isReady = isReadyForHearing(state);
  return says(
    OJO,
    `Welcome to my chambers. Mind the second step; it has a case pending against me. Now: I count ${pieces} in your file. ${
      isReady
        ? 'In thirty-one years at the bar, I have seen governors arrive with less.'
        : 'The internet will convict on vibes. A tribunal, regrettably for your accuser, can read.'
    }`,
    option('Let’s review the evidence.', open('dossier')),
    isReady ? option('I’m ready. Start the formal hearing.', open('hearing')) : option('What more do you need?', askWhatIsMissing),
  );
}

const BRIGGS = 'K.C. Briggs (Associate)';

/**
 * Changes the mood only. It collects nothing and records no statement, unlike the answers of the
 * two witnesses.
 */
const mentionFootage: Action = (state) => ({
  state: shift(state, { socialSentiment: 12, reputation: 8 }),
  notice: { text: 'K.C. Briggs visibly hesitated upon hearing about CCTV proof.', kind: 'gold' },
  reply: says(
    BRIGGS,
    'CCTV? Which CCTV? Gbenga told K.C. that camera was for decoration! He said… wait. He also said the watch was original. K.C. needs to make a phone call. K.C. was never here.',
    option('Walk away', close),
  ),
});

/**
 * Takes no progress and therefore greets the player the same way each time.
 */
const briggs = (): DialogueEntry =>
  says(
    BRIGGS,
    'Ah! The big creator is outside! K.C. thought you would be in Cotonou by now, under a new name. My client has screenshots, you hear? Screenshots! In colour! K.C. laminated them personally.',
    option('Your client faked the timestamps, and there is CCTV to prove it.', mentionFootage),
    option('I have nothing to say to you.', close),
  );

/**
 * The `Record` type makes the compiler demand an opening for each character id, so a new one in
 * the cast can't be forgotten here.
 */
const OPENINGS: Record<StoryNpc['id'], (state: AccusationState) => DialogueEntry> = {
  barista: sunny,
  strategist: ronke,
  counsel: ojo,
  associate: briggs,
};

/**
 * The opening is worked out when the action runs, not when the prompt is made. It starts a fresh
 * log with one entry, which replaces the previous conversation in the visit.
 */
export const talkTo =
  (npc: StoryNpc): Action =>
  (state) => ({ conversation: { npc, log: [OPENINGS[npc.id](state)] }, panel: 'dialogue' });
