import type { Connection } from '../server/data/connection.ts';
import { oncePerBinding } from '../server/oncePerBinding.ts';

const createTestEntitlements = oncePerBinding((db) =>
  db
    .prepare(
      `CREATE TABLE IF NOT EXISTS kelumi_test_entitlements (
         user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
         product_type TEXT NOT NULL CHECK (product_type IN ('creator_tools', 'comment_creator')),
         plan_id TEXT NOT NULL,
         status TEXT NOT NULL DEFAULT 'active' CHECK (status IN ('active', 'expired')),
         starts_at INTEGER NOT NULL,
         expires_at INTEGER NOT NULL,
         updated_at INTEGER NOT NULL,
         PRIMARY KEY (user_id, product_type))`,
    )
    .run(),
);

/** A no-op on a migrated database, which already has the table. */
export const ensureSandboxEntitlementTable = ({ db }: Connection): Promise<void> => createTestEntitlements(db);

interface PlanRule {
  plans: string;
  /** Whether a plan counts before its start date. */
  beforeStart?: boolean;
  /** Whether subscription rows marked `is_test` count. Rows of the test-entitlement table always do. */
  testRows?: boolean;
}

const PRO = `(product_type = 'creator_tools' AND plan_id IN ('creator_pro', 'creator_elite'))`;

/** The paid features and the plans that unlock each. */
const RULES = {
  /** Profile banner, video avatar, intro, theme and button style. */
  profileStyle: { plans: PRO },
  /** Uploading profile media. */
  profileMedia: {
    plans: `product_type = 'creator_tools' AND plan_id IN ('creator_badge', 'creator_pro', 'creator_elite')`,
    beforeStart: true,
    testRows: true,
  },
  /** Voice notes as comments. */
  voiceComments: { plans: `(${PRO} OR (product_type = 'comment_creator' AND plan_id = 'comment_creator_pro'))`, testRows: true },
} satisfies Record<string, PlanRule>;

/** Whether a current subscription or test entitlement unlocks the feature. */
export async function hasPlan(db: Connection, userId: string, feature: keyof typeof RULES): Promise<boolean> {
  await ensureSandboxEntitlementTable(db);
  const { plans, beforeStart, testRows }: PlanRule = RULES[feature];
  const current = `user_id = ?1 AND status = 'active' AND expires_at > ?2 AND ${plans}
    ${beforeStart ? '' : 'AND COALESCE(starts_at, 0) <= ?2'}`;
  const found = await db.first(
    `SELECT 1 FROM kelumi_product_subscriptions WHERE ${current} ${testRows ? '' : 'AND COALESCE(is_test, 0) = 0'}
     UNION ALL SELECT 1 FROM kelumi_test_entitlements WHERE ${current} LIMIT 1`,
    userId,
    Date.now(),
  );
  return found !== null;
}
