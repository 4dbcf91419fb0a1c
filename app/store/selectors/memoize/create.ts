import {createSelectorCreator, lruMemoize, setGlobalDevModeChecks, weakMapMemoize} from 'reselect';
import {sameContent, sameFields} from '@/utils/records';
import {memoizeLookups} from './memoize_lookups';

setGlobalDevModeChecks({inputStabilityCheck: 'never', identityFunctionCheck: 'never'});

const sameMembers = (a: unknown, b: unknown): boolean =>
    Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((member, index) => Object.is(member, b[index]));

/** A selector that remembers its last call alone, so that each caller of a factory has a memory of its own. */
export const createSelector = createSelectorCreator({
    memoize: lruMemoize,
    argsMemoize: lruMemoize,
});

/** A list that holds the same members in the same order as the last one stays the same object. */
export const createIdsSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {resultEqualityCheck: sameMembers},
    argsMemoize: lruMemoize,
});

/**
 * For lists that several callers ask for in turn, each in its own order or with its own additions: every one of them
 * finds its last result again, as the same object while it says the same.
 */
export const createListsSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {maxSize: 8, resultEqualityCheck: sameContent},
    argsMemoize: lruMemoize,
});

/** An input counts as unchanged when its fields are the same, though the record is a new one. */
export const createShallowSelector = createSelectorCreator({
    memoize: lruMemoize,
    memoizeOptions: {equalityCheck: sameFields},
    argsMemoize: lruMemoize,
});

/** Remembers a result for each set of inputs, so that callers who ask for different teams or channels can share it. */
export const createSharedSelector = createSelectorCreator({
    memoize: weakMapMemoize,
    argsMemoize: lruMemoize,
});

/**
 * For what is made of a few entries of a large table: the others may change without it running again. The function
 * gets tables as `Lookup`s.
 */
export const createTableSelector = createSelectorCreator({
    memoize: memoizeLookups,
    argsMemoize: lruMemoize,
});
