import {createSelectorCreator, lruMemoize, setGlobalDevModeChecks} from 'reselect';
import {sameContent, sameFields} from '@/utils/records';

export {createSelector} from 'reselect';

// Selectors return their input itself where there is nothing to change in it.
setGlobalDevModeChecks({identityFunctionCheck: 'never'});

/**
 * For new lists and records: returns the previous object while the content is the same. Several components may ask in
 * turn with arguments of their own, so it keeps more than one result.
 */
export const createIdsSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {maxSize: 8, resultEqualityCheck: sameContent},
});

/** Treats an input as unchanged while its fields are the same, even in a new record. */
export const createShallowSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {equalityCheck: sameFields},
});
