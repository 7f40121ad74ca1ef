-- Chosen by the sender's device, so that a repeated send returns the first message instead of storing a second one.
ALTER TABLE direct_messages ADD COLUMN idempotency_key TEXT;
CREATE UNIQUE INDEX idx_messages_key ON direct_messages (sender_id, idempotency_key) WHERE idempotency_key IS NOT NULL;
