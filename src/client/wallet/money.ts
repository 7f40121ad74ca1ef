/** Naira in the device's number format. `formatNaira` always uses the Nigerian one. */
export const localNaira = (amount: number): string => `₦${amount.toLocaleString(undefined, { maximumFractionDigits: 2 })}`;
