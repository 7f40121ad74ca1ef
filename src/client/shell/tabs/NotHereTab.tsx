import { NotHereYet } from '#/client/kit/index.ts';

/** The code-split placeholder for a tab whose area is not built yet. */
export default NotHereYet;
