import { ensureSandboxEntitlementTable } from '../legacySchema.ts';
import type { Connection } from './connection.ts';

interface PlanRule {
  plans: string;
  /** Whether a plan counts before its start date. */
  beforeStart?: boolean;
  /** The test plans that count besides paid ones: the test entitlements only, or also the subscriptions marked `is_test`. */
  testPlans?: 'entitlements' | 'all';
}

const PRO = `product_type = 'creator_tools' AND plan_id IN ('creator_pro', 'creator_elite')`;
const ANY_CREATOR_PLAN = `product_type = 'creator_tools' AND plan_id IN ('creator_badge', 'creator_pro', 'creator_elite')`;

/** The paid features and the plans that unlock each. */
const RULES = {
  creatorBadge: { plans: ANY_CREATOR_PLAN },
  /** Receiving tips on comments. */
  commentTips: { plans: `product_type = 'comment_creator'` },
  /** Profile banner, video avatar, intro, theme and button style. */
  profileStyle: { plans: PRO, testPlans: 'entitlements' },
  /** Uploading profile media. */
  profileMedia: { plans: ANY_CREATOR_PLAN, beforeStart: true, testPlans: 'all' },
  /** Voice notes as comments. */
  voiceComments: { plans: `(${PRO} OR product_type = 'comment_creator' AND plan_id = 'comment_creator_pro')`, testPlans: 'all' },
} satisfies Record<string, PlanRule>;

type PaidFeature = keyof typeof RULES;

/** A query for the active plans that unlock the feature. `userId` and `now` are SQL expressions. */
export function activePlanSql(feature: PaidFeature, userId: string, now: string): string {
  const { plans, beforeStart, testPlans }: PlanRule = RULES[feature];
  const active = `user_id = ${userId} AND status = 'active' AND expires_at > ${now} AND ${plans}
    ${beforeStart ? '' : `AND COALESCE(starts_at, 0) <= ${now}`}`;
  return `SELECT 1 FROM kelumi_product_subscriptions WHERE ${active} ${testPlans === 'all' ? '' : 'AND COALESCE(is_test, 0) = 0'}
    ${testPlans ? `UNION ALL SELECT 1 FROM kelumi_test_entitlements WHERE ${active}` : ''}`;
}

export async function hasPlan(db: Connection, userId: string, feature: PaidFeature): Promise<boolean> {
  const { testPlans }: PlanRule = RULES[feature];
  if (testPlans) await ensureSandboxEntitlementTable(db.db);
  return (await db.first(`${activePlanSql(feature, '?1', '?2')} LIMIT 1`, userId, Date.now())) !== null;
}
