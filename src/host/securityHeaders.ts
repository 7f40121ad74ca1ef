import type { RequestHandler } from 'express';
import helmet from 'helmet';
import { CSP_DIRECTIVES, REFERRER_POLICY } from '../worker/pageHeaders.ts';

/** Helmet for the client's files. `SECURITY_HEADERS` explains the defaults that are turned off. */
export function securityHeaders({ development }: { development: boolean }): RequestHandler {
  // Vite injects React's hot-reload preamble as an inline script.
  const directives = development ? { ...CSP_DIRECTIVES, 'script-src': ["'self'", "'unsafe-inline'"] } : CSP_DIRECTIVES;
  return helmet({
    contentSecurityPolicy: {
      useDefaults: false,
      directives: { 'default-src': helmet.contentSecurityPolicy.dangerouslyDisableDefaultSrc, ...directives },
    },
    referrerPolicy: { policy: REFERRER_POLICY },
    crossOriginOpenerPolicy: false,
    crossOriginResourcePolicy: false,
    strictTransportSecurity: false,
    // Chromium logs a warning for this header on plain HTTP.
    originAgentCluster: false,
  });
}
