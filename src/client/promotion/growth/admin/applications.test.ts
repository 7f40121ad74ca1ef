/*
 * Checks that overlapping loads in separate dashboard stores don't affect each other.
 */
import { expect, test, vi } from 'vitest';
import { growthService } from '#/services/growthService.ts';
import { createGrowth } from '../growth.ts';
import { loadGrowthApplications } from './applications.ts';

test('a request from an earlier visit does not cancel the current one', async () => {
  vi.spyOn(growthService, 'getAdminApplications').mockResolvedValue({});
  const current = createGrowth();
  // Each store has its own guard; with a shared one, the second load would leave the first store
  // loading forever.
  await Promise.all([loadGrowthApplications(current), loadGrowthApplications(createGrowth())]);
  expect(current.get().areApplicationsLoading).toBe(false);
});
