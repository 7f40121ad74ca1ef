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

/** The migrations make this table too: on a database that they prepared, nothing changes here. */
export const ensureSandboxEntitlementTable = ({ db }: Connection): Promise<void> => createTestEntitlements(db);

interface PlanRule {
  plans: string;
  /** Whether a plan counts before its first day. */
  beforeStart?: boolean;
  /** Whether a paid row counts that is marked as a test. Rows of the test-entitlement table always count. */
  testRows?: boolean;
}

const PRO = `(product_type = 'creator_tools' AND plan_id IN ('creator_pro', 'creator_elite'))`;

/** What a plan opens, and which plans do. */
const RULES = {
  /** Banner, moving avatar, intro, theme and buttons of the own profile. */
  profileStyle: { plans: PRO },
  /** Uploading media for the own profile. */
  profileMedia: {
    plans: `product_type = 'creator_tools' AND plan_id IN ('creator_badge', 'creator_pro', 'creator_elite')`,
    beforeStart: true,
    testRows: true,
  },
  /** Voice notes as comments. */
  voiceComments: { plans: `(${PRO} OR (product_type = 'comment_creator' AND plan_id = 'comment_creator_pro'))`, testRows: true },
} satisfies Record<string, PlanRule>;

/** Whether a person's paid subscription or test entitlement opens this now. */
export async function hasPlan(db: Connection, userId: string, feature: keyof typeof RULES): Promise<boolean> {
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
