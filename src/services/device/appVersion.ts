// The part of updateService.ts that the first screen needs.
import { createStore } from '../lib/index.ts';

export const KELUMI_VERSION = '1.0.0';
/** Increment for every Android release. */
export const KELUMI_VERSION_CODE = 1;
export const KELUMI_BUILD_DATE = '2026-08-21';

/** Whether a check has found a newer Android package. */
export const newerPackage = createStore({ isFound: false });
