import { join, relative } from 'node:path';
import express, { type RequestHandler, type Response, Router } from 'express';

const NO_CACHE = { 'Cache-Control': 'no-cache, no-store, must-revalidate', Pragma: 'no-cache', Expires: '0' };

/** The pages and scripts that lead to all others are asked for anew each time, so that a new version is seen at once. */
export const keepShellFresh: RequestHandler = (request, response, next) => {
  const path = request.path.toLowerCase();
  if (['/sw.js', '/manifest.json', '/'].includes(path) || path.endsWith('.html')) response.set(NO_CACHE);
  next();
};

function setFileHeaders(response: Response, path: string): void {
  if (/(?:sw\.js|manifest\.json|index\.html)$/.test(path)) response.set(NO_CACHE);
  else if (path.startsWith('/assets/')) response.set('Cache-Control', 'public, max-age=31536000, immutable');
  else if (/\.(?:mp4|webm)$/.test(path)) response.set({ 'Cache-Control': 'public, max-age=86400', 'Accept-Ranges': 'bytes' });
}

/** The built client: its files, and its one page for every other address. */
export function staticClient(folder: string): Router {
  const router = Router();
  const setHeaders = (response: Response, path: string) => setFileHeaders(response, `/${relative(folder, path)}`);
  router.use(express.static(folder, { redirect: false, setHeaders }));
  router.get(/.*/, (request, response) => {
    if (/\.[a-z0-9]+$/i.test(request.path)) return void response.status(404).type('text/plain').send('Not Found');
    response.set(NO_CACHE).sendFile(join(folder, 'index.html'), (error) => {
      if (error && !response.headersSent) response.status(500).type('text/plain').send('Error loading application');
    });
  });
  return router;
}
