import type { LedgerTransaction } from '#/shared/wire/wallet.ts';

/** One line of the wallet's history. */
export interface WalletTransaction {
  id: string;
  reference?: string;
  type: string;
  /** Naira: positive for money received, negative for money spent. */
  amount: number;
  /** The other person, or what the money was for. */
  toFrom: string;
  note?: string;
  /** Formatted for display. */
  date: string;
  status: string;
}

const DATE_FORMAT: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric' };
const DATE_TIME_FORMAT: Intl.DateTimeFormatOptions = { ...DATE_FORMAT, hour: '2-digit', minute: '2-digit' };

/** The server's narration for a tip without a note. */
const DEFAULT_TIP_NARRATION = /^Tip from @\S+$/;

export function toWalletTransaction(row: Partial<LedgerTransaction>): WalletTransaction {
  const isTip = row.type === 'tip';
  const isReceived = row.direction === 'in';
  const received = isTip ? row.netAmount : row.amount;
  const note = isTip ? row.narration?.replace(DEFAULT_TIP_NARRATION, '') : row.narration;
  const purpose = note || (isTip && !isReceived ? 'Tip sent' : row.narration) || row.reference || 'Transaction';
  return {
    id: row.id || row.reference || '',
    reference: row.reference,
    type: isTip ? (isReceived ? 'tip_receive' : 'tip_send') : row.type || 'store_purchase',
    amount: isReceived ? Math.abs(received ?? 0) : -Math.abs(row.amount ?? 0),
    toFrom: row.person?.name ?? purpose,
    note: (row.person && note) || undefined,
    date: row.date ? new Date(row.date).toLocaleString(undefined, DATE_TIME_FORMAT) : new Date().toLocaleDateString(undefined, DATE_FORMAT),
    status: row.status === 'successful' ? 'completed' : row.unpaid || row.status || 'completed',
  };
}
