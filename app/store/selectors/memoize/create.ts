import {createSelectorCreator, lruMemoize, setGlobalDevModeChecks, weakMapMemoize} from 'reselect';
import {sameContent, sameFields} from '@/utils/records';
import {memoizeLookups} from './memoize_lookups';

/*
 * The kinds of memoised selectors. They differ in how many results they remember, and in when they compute again. Use
 * `createSelector` unless another one avoids needless updates.
 */

setGlobalDevModeChecks({inputStabilityCheck: 'never', identityFunctionCheck: 'never'});

const sameMembers = (a: unknown, b: unknown): boolean =>
    Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((member, index) => Object.is(member, b[index]));

/** Remembers the last result. Selector factories use it, so that each caller has its own cache. */
export const createSelector = createSelectorCreator({
    memoize: lruMemoize,
    argsMemoize: lruMemoize,
});

/** Returns the previous list if the new one has the same items in the same order. */
export const createIdsSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {resultEqualityCheck: sameMembers},
    argsMemoize: lruMemoize,
});

/**
 * Remembers the last eight results, for lists that several callers select in turn with different arguments. Returns a
 * previous list if the new one has the same content.
 */
export const createListsSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {maxSize: 8, resultEqualityCheck: sameContent},
    argsMemoize: lruMemoize,
});

/** Recomputes only when a field of an input has changed. A new input record with equal fields counts as unchanged. */
export const createShallowSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {equalityCheck: sameFields},
    argsMemoize: lruMemoize,
});

/**
 * Remembers a result for each set of inputs, so that callers with different teams or channels can share one selector.
 */
export const createSharedSelector = createSelectorCreator({
    memoize: weakMapMemoize,
    argsMemoize: lruMemoize,
});

/**
 * For selectors that read a few entries of a large table. Recomputes only when one of these entries changes. The
 * function gets each table as a `Lookup`.
 */
export const createTableSelector = createSelectorCreator({
    memoize: memoizeLookups,
    argsMemoize: lruMemoize,
});
