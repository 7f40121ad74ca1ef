import { extname, relative } from 'node:path';
import express, { type RequestHandler, type Response, Router } from 'express';
import { cacheHeadersFor, IMMUTABLE_HEADERS, isFilePath, NO_CACHE_HEADERS } from '../worker/pageHeaders.ts';

/** In order of preference. Browsers list gzip first, but brotli is smaller. */
const ENCODINGS = [
  { name: 'br', suffix: '.br' },
  { name: 'gzip', suffix: '.gz' },
];

/** Keeps browsers from caching the files that reference all others, so that they see a new version on the next load. */
export const noCacheForShell: RequestHandler = (request, response, next) => {
  const path = request.path.toLowerCase();
  if (['/sw.js', '/manifest.json', '/'].includes(path) || path.endsWith('.html')) response.set(NO_CACHE_HEADERS);
  next();
};

/** Serves the build's compressed copy of an asset, and falls through when there is none that the client accepts. */
function precompressedAssets(folder: string): RequestHandler {
  return (request, response, next) => {
    const encoding = ENCODINGS.find(({ name }) => request.acceptsEncodings(name));
    if (!encoding || request.headers.range) return next();
    const headers = { ...IMMUTABLE_HEADERS, 'Content-Encoding': encoding.name, Vary: 'Accept-Encoding' };
    response.type(extname(request.path));
    response.sendFile(request.path + encoding.suffix, { root: folder, headers }, (error) => {
      if (!error || response.headersSent || response.destroyed) return;
      for (const name of [...Object.keys(headers), 'Content-Type', 'ETag', 'Last-Modified']) response.removeHeader(name);
      next();
    });
  };
}

/** Serves the built client's files, and index.html for every path that names no file. */
export function staticClient(folder: string, precompressedFolder?: string): Router {
  const router = Router();
  if (precompressedFolder) router.get(/^\/assets\/[\w.-]+\.\w+$/, precompressedAssets(precompressedFolder));
  const setHeaders = (response: Response, path: string) => response.set(cacheHeadersFor(`/${relative(folder, path)}`));
  router.use(express.static(folder, { redirect: false, setHeaders }));
  router.get(/.*/, (request, response) => {
    if (isFilePath(request.path)) return void response.status(404).type('text/plain').send('Not Found');
    response.set(NO_CACHE_HEADERS).sendFile('index.html', { root: folder }, (error) => {
      if (error && !response.headersSent) response.status(500).type('text/plain').send('Error loading application');
    });
  });
  return router;
}
