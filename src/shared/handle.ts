/** A handle without "@", as all data holds it. The "@" is added where the handle is shown. */
export const bareHandle = (handle: string | null | undefined): string => (handle ?? '').replace(/^[\s@]+/, '').trimEnd();
