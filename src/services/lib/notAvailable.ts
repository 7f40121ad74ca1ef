import { notify } from './notify.ts';

const TEXTS = {
  change: 'Not available yet. No change was made.',
  send: 'Not available yet. Nothing was sent.',
};

/**
 * Tells the user that a control had no effect. Use it for unbuilt features that concern money, safety, privacy or
 * reaching another person, where a pretended success could do harm.
 */
export function notAvailable(action: keyof typeof TEXTS = 'change'): void {
  notify(TEXTS[action], 'info');
}
