import { isFilePath, NO_CACHE_HEADERS, SECURITY_HEADERS } from '../pageHeaders.ts';

/** The binding to the deployed client files. */
export interface ClientFiles {
  fetch(request: Request): Promise<Response>;
}

/**
 * Handles the paths that match no client file (the platform serves those itself). A client route gets the app's page. A missing
 * file gets 404, so that HTML is never cached as a script.
 */
export async function servePage(request: Request, files: ClientFiles): Promise<Response> {
  const { method, url } = request;
  if (!['GET', 'HEAD'].includes(method) || isFilePath(new URL(url).pathname))
    return new Response('Not Found', { status: 404, headers: SECURITY_HEADERS });

  const page = await files.fetch(new Request(new URL('/index.html', url), { method }));
  const headers = new Headers(page.headers);
  for (const [name, value] of Object.entries({ ...SECURITY_HEADERS, ...NO_CACHE_HEADERS })) headers.set(name, value);
  return new Response(page.body, { status: page.status, headers });
}
