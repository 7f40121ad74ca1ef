import { getAuthState, subscribeToAuth } from '#/services/auth/index.ts';
import { createStore, storedText } from '#/services/lib/index.ts';

const DAY_MS = 86_400_000;
const DEFAULT_GREETING = 'Your African creator space is ready!';

export interface Visit {
  name: string;
  now: Date;
  /** When this account was last greeted on this device, in epoch milliseconds; 0 for never. */
  last: number;
}

/** Picks a greeting by the time since the last visit, or else by the time of day. */
export function chooseGreeting({ name, now, last }: Visit, random = Math.random): string {
  const oneOf = (...texts: string[]): string => texts[Math.floor(random() * texts.length)] ?? DEFAULT_GREETING;
  const days = last > 0 ? (now.getTime() - last) / DAY_MS : -1;
  const hour = now.getHours();

  if (days < 0) return `Welcome to Kelumi, ${name}! Your space is ready.`;
  if (days >= 7) return `You disappeared on me, ${name}! I was starting to miss you.`;
  if (days >= 3) return `Look who's back, ${name}! We've missed you.`;
  if (hour >= 5 && hour < 12) {
    return oneOf(
      `Good morning, ${name}! Ready to make today count?`,
      `Rise and shine, ${name}! Kelumi is ready for you.`,
      `${name} is in the building. Let's make something happen today.`,
    );
  }
  if (hour >= 12 && hour < 17) {
    return oneOf(
      `Good afternoon, ${name}! How's your day going?`,
      `Hey ${name}, taking a little Kelumi break?`,
      `Good afternoon, ${name}! Your people are here.`,
    );
  }
  if (hour >= 17 && hour < 22) {
    return oneOf(
      `Good evening, ${name}! Here for some entertainment?`,
      `Look who's here, ${name}. The evening just got interesting.`,
      `${name} is in the building. Let's see what's happening.`,
    );
  }
  if (days < 1) {
    return oneOf(
      `${name}, still awake? There's always something happening on Kelumi.`,
      `Late-night crew, ${name}? Welcome in.`,
      `The night is young, ${name}. Make yourself at home.`,
    );
  }
  return `Welcome back, ${name}! I missed you.`;
}

export const greeting = createStore({ text: DEFAULT_GREETING });

let greetedId = '';

function greet(): void {
  const { user } = getAuthState();
  if (!user) {
    greetedId = '';
    greeting.reset();
    return;
  }
  if (user.id === greetedId) return;
  greetedId = user.id;
  const name = (user.name || user.username || 'there').trim();
  const lastVisit = storedText(`kelumi_last_welcome_visit_v1:${user.id}`);
  const now = new Date();
  greeting.set({ text: chooseGreeting({ name, now, last: Number(lastVisit.read()) || 0 }) });
  lastVisit.write(String(now.getTime()));
}

/** Sets the greeting once per sign-in. */
export function watchGreeting(): void {
  greet();
  subscribeToAuth(greet);
}
