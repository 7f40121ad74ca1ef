import { handleHttpRequest } from './http.ts';

/** What an edge platform runs: it hands in its own bindings with each request. */
export default { fetch: handleHttpRequest };
