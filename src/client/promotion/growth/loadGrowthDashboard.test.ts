/*
 * Checks how loadGrowthDashboard records a failed request in the store, with the service call
 * replaced by a rejection. Each case starts from a fresh store, so nothing carries over between
 * them.
 */
import { expect, test, vi } from 'vitest';
import { ApiFailure } from '#/services/api/readData.ts';
import { growthService } from '#/services/growthService.ts';
import { createGrowth } from './growth.ts';
import { loadGrowthDashboard } from './loadGrowthDashboard.ts';

// None of these messages matches the session pattern, so the error reaches the store without a
// second attempt.
test.each([
  [new ApiFailure('Endpoint GET /api/growth/dashboard not found on Kelumi API.', 'NOT_FOUND'), true, ''],
  [new ApiFailure('Please try again later.', 'INTERNAL_ERROR'), false, 'Please try again later.'],
  [new TypeError('Failed to fetch'), false, 'Could not load growth dashboard.'],
])('after "%s", the programme is known not to be offered: %s', async (failure, isNotOffered, error) => {
  vi.spyOn(growthService, 'getDashboard').mockRejectedValue(failure);
  const growth = createGrowth();
  await loadGrowthDashboard(growth);
  // toMatchObject compares just these three fields. isLoading being false shows that loading also
  // ends on the failure path.
  expect(growth.get()).toMatchObject({ isNotOffered, isLoading: false, error });
});
