import './kit/theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { pwaUpdateService } from '#/services/pwaUpdateService.ts';
import { KELUMI_VERSION } from '#/services/updateService.ts';
import { AppShell } from './shell/AppShell.tsx';
import { startShell } from './shell/startShell.ts';
import { RootErrorBoundary } from './startup/boundaries.tsx';
import { ignoreExtensionErrors, protectMedia } from './startup/guards.ts';
import { enablePrivacyScreen } from './startup/privacyScreen.ts';
import { recoverFromFailedLoads } from './startup/recovery.ts';

enablePrivacyScreen();
pwaUpdateService.init();
Object.assign(window, { KELUMI_VERSION });
recoverFromFailedLoads();
ignoreExtensionErrors();
protectMedia();
startShell();
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <RootErrorBoundary>
      <AppShell />
    </RootErrorBoundary>
  </StrictMode>,
);
