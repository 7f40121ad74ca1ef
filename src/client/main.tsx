import './kit/theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { KELUMI_VERSION } from '#/services/device/appVersion.ts';
import { JournalPage } from './help/index.ts';
import { LazyBoundary, loadFailure } from './kit/index.ts';
import { AppShell } from './shell/AppShell.tsx';
import { UpdateBanner } from './shell/lazyScreens.ts';
import { startShell } from './shell/startShell.ts';
import { RootErrorBoundary } from './shell/startup/boundaries.tsx';
import { ignoreExtensionErrors, markBrokenImages, protectMedia } from './shell/startup/guards.ts';
import { enablePrivacyScreen } from './shell/startup/privacyScreen.ts';
import { recoverFromFailedLoads } from './shell/startup/recovery.ts';

enablePrivacyScreen();
Object.assign(window, { KELUMI_VERSION });
recoverFromFailedLoads();
// Also registers the service worker.
UpdateBanner.preload();
ignoreExtensionErrors();
protectMedia();
markBrokenImages();
// The journal is also a site of its own, which needs neither the shell nor a session.
const isJournal = /^\/blog(\/|$)/.test(window.location.pathname);
if (!isJournal) startShell();
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <RootErrorBoundary>
      {isJournal ? (
        <LazyBoundary errorFallback={loadFailure}>
          <JournalPage />
        </LazyBoundary>
      ) : (
        <AppShell />
      )}
    </RootErrorBoundary>
  </StrictMode>,
);
