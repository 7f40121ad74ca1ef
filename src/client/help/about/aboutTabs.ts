export type AboutTab = 'faq' | 'guidelines' | 'terms' | 'privacy' | 'copyright' | 'licenses';

/** The About panel's title for each of its documents. */
export const ABOUT_TITLES: Record<AboutTab, string> = {
  faq: 'Help Centre & FAQ',
  guidelines: 'Community Guidelines',
  terms: 'Terms of Service',
  privacy: 'Privacy Policy',
  copyright: 'Copyright Policy',
  licenses: 'Open Source Licenses',
};
