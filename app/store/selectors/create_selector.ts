import {createSelectorCreator, lruMemoize, setGlobalDevModeChecks} from 'reselect';
import {sameContent, sameFields} from '@/utils/records';

export {createSelector} from 'reselect';

// Selectors return their input itself where there is nothing to change in it.
setGlobalDevModeChecks({identityFunctionCheck: 'never'});

/**
 * Creates a selector for a new list or record. It returns the previous object while the content is the same, so that
 * components don't re-render. It caches 8 results, because several components may call it with different arguments.
 */
export const createIdsSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {maxSize: 8, resultEqualityCheck: sameContent},
});

/** Creates a selector that treats an input as unchanged while its fields are the same, even in a new record. */
export const createShallowSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {equalityCheck: sameFields},
});
