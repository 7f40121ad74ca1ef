CREATE TABLE IF NOT EXISTS growth_campaigns (
  id TEXT PRIMARY KEY NOT NULL,
  status TEXT NOT NULL,                                -- "active" enables commissions and qualification
  participant_share_bps INTEGER NOT NULL DEFAULT 0,
  holding_period_days INTEGER,
  starts_at INTEGER,                                   -- NULL or 0 = no start date
  ends_at INTEGER
);

CREATE TABLE IF NOT EXISTS growth_participants (
  id TEXT PRIMARY KEY NOT NULL,
  user_id TEXT NOT NULL REFERENCES users(id),
  status TEXT NOT NULL,
  participant_type TEXT NOT NULL                       -- supporter | growth_partner | ...
);
CREATE INDEX IF NOT EXISTS idx_growth_participants_user ON growth_participants (user_id);

CREATE TABLE IF NOT EXISTS growth_attributions (
  id TEXT PRIMARY KEY NOT NULL,
  campaign_id TEXT NOT NULL REFERENCES growth_campaigns(id),
  participant_id TEXT NOT NULL REFERENCES growth_participants(id),
  referred_user_id TEXT NOT NULL REFERENCES users(id),
  status TEXT NOT NULL DEFAULT 'pending',              -- pending | qualified
  attributed_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_growth_attributions_referred ON growth_attributions (referred_user_id, status, attributed_at DESC);

CREATE TABLE IF NOT EXISTS growth_commissions (
  id TEXT PRIMARY KEY NOT NULL,
  campaign_id TEXT NOT NULL,
  participant_id TEXT NOT NULL,
  attribution_id TEXT NOT NULL,
  transaction_reference TEXT NOT NULL UNIQUE,
  product_type TEXT NOT NULL,
  gross_amount_kobo INTEGER NOT NULL,
  creator_share_kobo INTEGER NOT NULL,
  direct_costs_kobo INTEGER NOT NULL,
  eligible_net_revenue_kobo INTEGER NOT NULL,
  participant_share_bps INTEGER NOT NULL,
  commission_kobo INTEGER NOT NULL,
  status TEXT NOT NULL DEFAULT 'pending',              -- pending | available | paid | disputed | reversed
  refund_status TEXT,
  hold_until INTEGER NOT NULL,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_growth_commissions_participant ON growth_commissions (participant_id, created_at DESC);
