// The help centre, the policies, three panels of the settings drawer, and the editorial journal.
import { onDemand } from '#/client/kit/index.ts';

export { ABOUT_TITLES, type AboutTab } from './about/aboutTabs.ts';

export const AboutPanel = onDemand(() => import('./about/AboutPanel.tsx'));
export const ContentPreferencesPanel = onDemand(() => import('./panels/ContentPreferencesPanel.tsx'));
export const SavedItemsPanel = onDemand(() => import('./panels/SavedItemsPanel.tsx'));
export const SafetyPanel = onDemand(() => import('./panels/SafetyPanel.tsx'));

export const JournalOverlay = onDemand(() => import('./journal/JournalOverlay.tsx'));
export const JournalPage = onDemand(() => import('./journal/JournalPage.tsx'));
