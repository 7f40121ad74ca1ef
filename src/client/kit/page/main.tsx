import '../theme.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { NoticeHost } from '../index.ts';
import { KitPage } from './KitPage.tsx';

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <KitPage />
    <NoticeHost />
  </StrictMode>,
);
