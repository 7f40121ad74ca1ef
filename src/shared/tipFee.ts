export const TIP_FEE_PERCENT = 10;

/** The platform's part of a tip, rounded half up to whole kobo. The creator gets the rest. */
export const tipFeeKobo = (grossKobo: number): number => Math.floor((grossKobo + 5) / 10);

/** The same in naira. */
export const tipFee = (amount: number): number => tipFeeKobo(Math.round(amount * 100)) / 100;
