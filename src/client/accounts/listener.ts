/** A listener whose failure stops neither the others nor the change that it hears of. */
export const safely = (listener: () => void, log: string) => (): void => {
  try {
    listener();
  } catch (error) {
    console.error(log, error);
  }
};
