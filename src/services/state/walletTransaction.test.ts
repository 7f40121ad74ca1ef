import { expect, test } from 'vitest';
import { toWalletTransaction } from './walletTransaction.ts';

const TOBI = { id: 'u_tobi', username: 'tobi', name: 'Tobi', avatar: '' };

test.each([
  ['a tip sent', { type: 'tip', direction: 'out', amount: 500, netAmount: 450 }, { type: 'tip_send', amount: -500 }],
  ['a tip received, without the fee', { type: 'tip', direction: 'in', amount: 500, netAmount: 450 }, { type: 'tip_receive', amount: 450 }],
  [
    'a tip with a note',
    { type: 'tip', direction: 'in', person: TOBI, narration: 'For the song' },
    { toFrom: 'Tobi', note: 'For the song' },
  ],
  ['a tip without a note', { type: 'tip', direction: 'out', person: TOBI, narration: 'Tip from @me' }, { toFrom: 'Tobi', note: undefined }],
  ['a tip to a deleted account', { type: 'tip', direction: 'out', person: null, narration: 'Tip from @me' }, { toFrom: 'Tip sent' }],
  ['a deposit', { type: 'deposit', direction: 'in', amount: 2000, netAmount: 2000 }, { type: 'deposit', amount: 2000 }],
  ['an advert', { type: 'ad_payment', direction: 'out', amount: 100 }, { type: 'ad_payment', amount: -100 }],
  ['a row with only an amount', { amount: 70 }, { type: 'store_purchase', amount: -70, toFrom: 'Transaction', status: 'completed' }],
  ['a deposit that nobody paid', { type: 'deposit', status: 'pending', unpaid: 'abandoned' }, { status: 'abandoned' }],
  ['a pending row', { status: 'pending', reference: 'kld_1' }, { id: 'kld_1', toFrom: 'kld_1', status: 'pending' }],
  ['a successful row', { id: 'tx_1', status: 'successful', narration: 'For the song' }, { toFrom: 'For the song', status: 'completed' }],
] as const)('%s', (_case, row, expected) => {
  expect(toWalletTransaction(row)).toMatchObject(expected);
});
