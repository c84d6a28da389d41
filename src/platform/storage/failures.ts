/** What a user can be told when storage fails, as message keys. */
export const DAMAGED_PACKAGE = 'damagedPackage';
export const FOREIGN_PACKAGE = 'foreignPackage';
export const STORAGE_FULL = 'storageFull';

/** The browser's own word for a full device becomes the message; any other error stays what it is. */
export const storageFailure = (error: unknown): unknown =>
  error instanceof Error && error.name === 'QuotaExceededError'
    ? new Error(STORAGE_FULL, { cause: error })
    : error;

export const isFull = (error: unknown): boolean => {
  const failure = storageFailure(error);
  return failure instanceof Error && failure.message === STORAGE_FULL;
};
