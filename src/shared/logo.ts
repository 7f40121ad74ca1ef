/** Also stands in for a missing avatar or cover. */
export const LOGO_URL = '/kelumi-logo.png';
