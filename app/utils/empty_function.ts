/** For callbacks that a caller has no use for. */
export const emptyFunction = (): void => undefined;
export const emptyErrorHandlingFunction = (_error: unknown): void => undefined;

const EMPTY_ARRAY: never[] = [];
const EMTPY_OBJECT: Record<string, never> = {};

/** Readers fall back to one shared empty value, so that what they hand out stays the same object. */
export const Types = {EMPTY_ARRAY, EMTPY_OBJECT} as const;
