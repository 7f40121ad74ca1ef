import type { FormEvent } from 'react';
import { panelStore } from '#/client/common/settingsPanel.ts';
import { StaleResponse } from '#/services/accountScope.ts';
import { notifyFailure, useStore } from '#/services/lib/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';

type Task = 'email' | 'phone' | 'code' | 'password' | 'sessions';

const requests = panelStore<{ running: Task | null }>({ running: null });

/** Props for a button of the security panel, where one request runs at a time. */
export function useTaskButton() {
  const running = useStore(requests, (state) => state.running);
  return (task: Task, isReady = true) => ({
    type: 'submit' as const,
    loading: running === task,
    disabled: running !== task && (running !== null || !isReady),
  });
}

/** A submit handler that runs `work` as the panel's one request and reports its failure. */
export const submitTask = (task: Task, failure: string, work: () => Promise<void>) => async (event: FormEvent) => {
  event.preventDefault();
  if (!requireAccount('Sign in to change your settings.')) return;
  requests.set({ running: task });
  try {
    await work();
  } catch (error) {
    if (!(error instanceof StaleResponse)) notifyFailure(error, failure, { subject: 'settings' });
  }
  requests.set({ running: null });
};
