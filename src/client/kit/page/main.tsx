/*
 * Mounts the gallery, with ToastHost beside the page for the toasts its buttons raise.
 */
import '../theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { ToastHost } from '../index.ts';
import { KitPage } from './KitPage.tsx';

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <KitPage />
    <ToastHost />
  </StrictMode>,
);
