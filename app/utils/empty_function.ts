/** Default values for optional callbacks. */
export const emptyFunction = (): void => undefined;

const EMPTY_ARRAY: never[] = [];
const EMTPY_OBJECT: Record<string, never> = {};

/** Shared empty values. Selectors that return them give the same object each time, so components don't render again. */
export const Types = {EMPTY_ARRAY, EMTPY_OBJECT} as const;
