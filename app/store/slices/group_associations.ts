import type {GroupAssociation} from '@/model/channels/types';
import type {GroupRecord} from '@/model/groups';
import type {ById} from '@/utils/records';
import {byId, putAll, removeItem, union} from '@/utils/records';

/*
 * Groups of users can be associated with channels and teams. These functions change the list of groups of one channel
 * or team. `key` is its id.
 */

type Associations = ById<GroupAssociation>;

const idsOf = (stored: Associations, key: string): string[] => stored[key]?.ids ?? [];

const store = (stored: Associations, key: string, ids: string[], totalCount = ids.length): Associations =>
    putAll(stored, [{ids, totalCount}], () => key);

/**
 * Replaces the groups of the channel or team with the id `key`. `total` is their number on the server, which is larger
 * if `groups` is one page of several.
 */
export const setAssociatedGroups = (
    stored: Associations,
    key: string,
    groups: GroupRecord[],
    total?: number,
): Associations => store(stored, key, union([], groups.map(byId)), total);

/** Adds groups. Without a `total`, their number on the server becomes that of the stored ones. */
export const addAssociatedGroups = (
    stored: Associations,
    key: string,
    groups: GroupRecord[],
    total?: number,
): Associations => store(stored, key, union(idsOf(stored, key), groups.map(byId)), total);

/** Removes groups. Their number on the server becomes that of the stored ones. */
export const removeAssociatedGroups = (stored: Associations, key: string, groups: GroupRecord[]): Associations =>
    store(stored, key, removeItem(idsOf(stored, key), ...groups.map(byId)));
