/** The naira in a typed or pasted amount, without its decimal part: 500 for "500.50" and for "500,50", 5000 for "5,000.00". */
export const wholeNaira = (text: string): number => Number(text.replace(/(\.|,(?!\d{3})).*/, '').replace(/\D/g, ''));
