/*
 * Checks the request body that applicationBody builds from form state, without a store or a
 * request.
 */
import { expect, test } from 'vitest';
import { applicationBody } from './submitGrowthApplication.ts';

/**
 * The lower-case country and the empty creators field exercise the upper-casing and the fallback
 * to 0.
 */
const applicant = { creators: '', country: 'ng', language: 'en', notes: '' };

test('rows without a URL are left out, along with their audience', () => {
  // The first URL is a single space, so it counts as empty only after trimming. Its audience of
  // 5000 must not become the audienceSizeBand.
  const profiles = [
    { key: 0, platform: 'Instagram', url: ' ', audienceSize: '5000' },
    { key: 1, platform: 'X', url: ' https://x.example/ada ', audienceSize: '' },
  ];
  expect(applicationBody({ profiles, applicant })).toEqual({
    socialProfiles: [{ platform: 'X', url: 'https://x.example/ada', audienceSize: '' }],
    audienceSizeBand: undefined,
    creatorOnboardingEstimate: 0,
    countryCode: 'NG',
    languageCode: 'en',
    notes: '',
  });
});
