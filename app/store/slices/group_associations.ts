import type {GroupAssociation} from '@/model/channels/types';
import type {GroupRecord} from '@/model/groups';
import type {ById} from '@/utils/records';
import {byId, putAll, removeItem, union} from '@/utils/records';

/** The groups linked to each channel, or to each team. */
type Associations = ById<GroupAssociation>;

const store = (stored: Associations, key: string, ids: string[], totalCount = ids.length): Associations =>
    putAll(stored, [{ids, totalCount}], () => key);

/** The total may count groups that are not in the list, which is a page of a longer one then. */
export const setGroups = (stored: Associations, key: string, groups: GroupRecord[], total?: number): Associations =>
    store(stored, key, union([], groups.map(byId)), total);

export const removeGroups = (stored: Associations, key: string, groups: GroupRecord[]): Associations =>
    store(stored, key, removeItem(stored[key]?.ids ?? [], ...groups.map(byId)));
