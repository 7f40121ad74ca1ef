CREATE TABLE IF NOT EXISTS kelumi_product_subscriptions (
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  product_type TEXT NOT NULL,                          -- "creator_tools" | "comment_creator"
  plan_id TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'active',
  starts_at INTEGER,
  expires_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  is_test INTEGER DEFAULT 0,
  PRIMARY KEY (user_id, product_type)
);

CREATE TABLE IF NOT EXISTS kelumi_test_entitlements (
  user_id TEXT NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  product_type TEXT NOT NULL CHECK (product_type IN ('creator_tools', 'comment_creator')),
  plan_id TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'active' CHECK (status IN ('active', 'expired')),
  starts_at INTEGER NOT NULL,
  expires_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  PRIMARY KEY (user_id, product_type)
);

CREATE TABLE IF NOT EXISTS kelumi_subscription_payments (
  reference TEXT PRIMARY KEY NOT NULL,
  user_id TEXT NOT NULL REFERENCES users(id),
  product_type TEXT NOT NULL,
  plan_id TEXT NOT NULL,
  amount_kobo INTEGER NOT NULL,
  status TEXT NOT NULL DEFAULT 'pending',              -- pending | success
  verified_at INTEGER,
  created_at INTEGER                                   -- reserved for checkout routes
);

CREATE TABLE IF NOT EXISTS creator_interaction_payments (
  reference TEXT PRIMARY KEY NOT NULL,
  user_id TEXT NOT NULL REFERENCES users(id),
  plan TEXT NOT NULL,                                  -- "monthly" 30 days, any other 7 days
  amount_kobo INTEGER NOT NULL,
  status TEXT NOT NULL DEFAULT 'pending',
  verified_at INTEGER,
  created_at INTEGER
);

CREATE TABLE IF NOT EXISTS creator_interaction_subscriptions (
  user_id TEXT PRIMARY KEY NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  status TEXT NOT NULL DEFAULT 'active',
  plan TEXT,
  amount_kobo INTEGER,
  currency TEXT DEFAULT 'NGN',
  paystack_reference TEXT,
  starts_at INTEGER,
  expires_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL,
  is_test INTEGER DEFAULT 0
);

CREATE TABLE IF NOT EXISTS creator_interaction_settings (
  user_id TEXT PRIMARY KEY NOT NULL REFERENCES users(id) ON DELETE CASCADE,
  category TEXT NOT NULL,
  updated_at INTEGER
);
