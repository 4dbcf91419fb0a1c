import type {Client} from '@/client/client';
import type {ActionOf} from '@/store/actions';
import {getCurrentUserId, getUsers} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/**
 * Returns the actions that remove users whom the signed-in user may no longer see. Returns none if the request fails.
 */
export async function notVisibleUsersActions(
    state: GlobalState,
    client: Client,
): Promise<Array<ActionOf<'PROFILE_NO_LONGER_VISIBLE'>>> {
    try {
        const known = new Set([...(await client.getKnownUsers()), getCurrentUserId(state)]);
        return getUsers(state)
            .keys()
            .filter(id => !known.has(id))
            .map(user_id => ({type: 'PROFILE_NO_LONGER_VISIBLE', data: {user_id}}));
    } catch {
        return [];
    }
}
