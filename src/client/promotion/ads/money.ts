const PRICE_FORMAT = { minimumFractionDigits: 2, maximumFractionDigits: 2 };

/** ₦4,357.00: for prices and balances. */
export const formatPrice = (naira: number): string => `₦${naira.toLocaleString('en-NG', PRICE_FORMAT)}`;

/** ₦4,357, in the device's number format: for figures. */
export const formatFigure = (naira: number): string => `₦${naira.toLocaleString()}`;
