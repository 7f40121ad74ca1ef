import './kit/theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { KELUMI_VERSION } from '#/services/device/appVersion.ts';
import { pwaUpdateService } from '#/services/device/pwaUpdateService.ts';
import { AppShell } from './shell/AppShell.tsx';
import { startShell } from './shell/startShell.ts';
import { RootErrorBoundary } from './shell/startup/boundaries.tsx';
import { ignoreExtensionErrors, protectMedia } from './shell/startup/guards.ts';
import { enablePrivacyScreen } from './shell/startup/privacyScreen.ts';
import { recoverFromFailedLoads } from './shell/startup/recovery.ts';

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
