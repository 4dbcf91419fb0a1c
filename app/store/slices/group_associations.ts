import type {GroupAssociation} from '@/model/channels/types';
import type {GroupRecord} from '@/model/groups';
import type {ById} from '@/utils/records';
import {byId, putAll, removeItem, union} from '@/utils/records';

/** The ids of the groups linked to each channel, or to each team. */
type Associations = ById<GroupAssociation>;

const idsOf = (stored: Associations, key: string): string[] => stored[key]?.ids ?? [];

const store = (stored: Associations, key: string, ids: string[], totalCount = ids.length): Associations =>
    putAll(stored, [{ids, totalCount}], () => key);

/** `total` is larger than the list when the list is one page of several. */
export const setGroups = (stored: Associations, key: string, groups: GroupRecord[], total?: number): Associations =>
    store(stored, key, union([], groups.map(byId)), total);

export const addGroups = (stored: Associations, key: string, groups: GroupRecord[], total?: number): Associations =>
    store(stored, key, union(idsOf(stored, key), groups.map(byId)), total);

export const removeGroups = (stored: Associations, key: string, groups: GroupRecord[]): Associations =>
    store(stored, key, removeItem(idsOf(stored, key), ...groups.map(byId)));
