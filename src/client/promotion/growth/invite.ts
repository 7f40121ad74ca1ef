import { growthService } from '#/services/growthService.ts';
import { copyText, notify, shareVia } from '#/services/lib/index.ts';
import { act, type Growth, mainLink, showSection } from './growth.ts';
import { loadGrowthDashboard } from './loadGrowthDashboard.ts';

/** Creates the user's first link. */
export async function joinGrowth(growth: Growth): Promise<void> {
  growth.set({ error: '' });
  await act(
    growth,
    async () => {
      await growthService.join('supporter');
      await loadGrowthDashboard(growth);
      showSection(growth, 'links');
      return 'Your growth link is ready.';
    },
    'Could not create your growth link.',
  );
}

/** Opens the system share sheet with the main link, or copies the link if that is not possible. */
export async function inviteWithGrowthLink(growth: Growth): Promise<void> {
  const url = mainLink(growth.get().dashboard)?.url;
  if (!url) {
    showSection(growth, 'links');
    growth.set({ error: 'Your referral link is not available yet. Refresh the dashboard and try again.' });
    return;
  }
  try {
    if (!navigator.share) {
      // `shareVia` would copy the text too.
      await copyText(url);
      notify('Referral link copied. Share it with your friends.');
      return;
    }
    await shareVia('system', {
      title: 'Join Kelumi',
      text: 'Join me on Kelumi — create, discover and support African content.',
      url,
    });
  } catch (error) {
    // A double tap: the share sheet is already open.
    if (error instanceof DOMException && error.name === 'InvalidStateError') return;
    await copyText(url).then(
      () => notify('Referral link copied.'),
      () => growth.set({ error: 'Sharing is unavailable here. Open My links to copy your link.' }),
    );
  }
}

/** Copies a text, and marks the copy button with this key. */
export async function copyGrowthText(growth: Growth, text: string, key: string): Promise<void> {
  try {
    await copyText(text);
    growth.set({ copiedKey: key });
    notify('Link copied.');
  } catch {
    growth.set({ error: 'Copy was blocked by this browser. Open the link and copy it manually.' });
  }
}
