import type {RoleRecord} from '@/model/roles/roles';
import type {EntitiesState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, put, putAll} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface RoleTypes {
    RECEIVED_ROLES: {data?: RoleRecord[]};
    RECEIVED_ROLE: {data?: RoleRecord};
    ROLE_DELETED: {data?: RoleRecord};

    /* Unused: only app/unused dispatches these, if anything. */
    /** The names of the roles to load. */
    SET_PENDING_ROLES: {data: Set<string>};
}

export const roles = combineReducers<EntitiesState['roles']>({
    roles: slice<ById<RoleRecord>>(
        {},
        {
            RECEIVED_ROLES: (stored, {data = []}) => putAll(stored, data, role => role.name),
            RECEIVED_ROLE: (stored, {data}) => (data ? put(stored, data.name, data) : stored),
            ROLE_DELETED: (stored, {data}) => (data ? drop(stored, data.name) : stored),
        },
    ),
    pending: slice<Set<string>>(new Set(), {SET_PENDING_ROLES: (_, {data}) => data}),
});
