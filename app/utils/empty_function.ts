/** For callbacks that a caller has no use for. */
export const emptyFunction = (): void => undefined;
export const emptyErrorHandlingFunction = (_error: unknown): void => undefined;
