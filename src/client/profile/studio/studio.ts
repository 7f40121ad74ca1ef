import { createStore, notify, type Store } from '#/services/lib/index.ts';
import { coachReply, WELCOME } from './coach.ts';

const REPLY_DELAY_MS = 800;

interface CoachMessage {
  id: number;
  role: 'user' | 'coach';
  text: string;
}

const INITIAL = {
  sort: 'viewed' as 'viewed' | 'engaged' | 'performing',
  question: '',
  messages: [{ id: 0, role: 'coach', text: WELCOME }] as CoachMessage[],
  isCoachPending: false,
  draft: 'Awesome content, love the futuristic visual design!',
  hasAlternatives: false,
  /** Percent. */
  goalProgress: 84,
};

export type Studio = Store<typeof INITIAL>;

/** The state of one visit to the studio, kept while switching tabs. */
export const createStudio = (): Studio => createStore(INITIAL);

/** A toast that replaces the previous one from the studio or from the settings drawer that opens it. */
export const announce = (text: string): void => notify(text, 'success', { subject: 'settings' });

function addMessage(studio: Studio, role: CoachMessage['role'], text: string): void {
  studio.set(({ messages }) => ({ messages: [...messages, { id: messages.length, role, text }], isCoachPending: role === 'user' }));
}

/** Sends a quick prompt, or without one the typed question. */
export function askCoach(studio: Studio, prompt?: string): void {
  const text = prompt ?? studio.get().question;
  if (!text.trim()) return;
  if (!prompt) studio.set({ question: '' });
  addMessage(studio, 'user', text);
  setTimeout(() => {
    addMessage(studio, 'coach', coachReply(text));
    announce('AI Coach updated recommendations! 🤖');
  }, REPLY_DELAY_MS);
}
