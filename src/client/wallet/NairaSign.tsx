/** The prefix of an amount field. */
export const NairaSign = () => (
  <span aria-hidden className="text-lg font-extrabold text-amber">
    ₦
  </span>
);
