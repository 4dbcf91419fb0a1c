import {onChangeForUser} from '@/store/on_change_for_user';
import {getConfig} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';
import type {AppStore, Thunk} from '@/store/store';
import {getResyncState, retryUntilNextResync} from './resync_state';

/** Earlier than any change of a user. Not 0, which stands for no missed changes. */
const BEGINNING = 1;

const loadAllUsersAgain = (): Thunk<Promise<void>> => async (dispatch, _getState, services) => {
    getResyncState(services).usersMissedSince = BEGINNING;
    const policy = dispatch(retryUntilNextResync());
    // Loaded on demand, because the sign-in screen doesn't need it.
    const {loadMissedUsers} = await import('./missed_users');
    await dispatch(loadMissedUsers(BEGINNING, policy));
};

const getShownFields = (state: GlobalState): string => {
    const {ShowFullName, ShowEmailAddress} = getConfig(state);
    return [ShowFullName, ShowEmailAddress].join();
};

/**
 * Loads the stored users again whenever the server begins to show or hide full names or email addresses, because that
 * doesn't count as a change of the users. Returns a function that ends this.
 */
export const followShownFields = (store: AppStore): (() => void) =>
    onChangeForUser(store, getShownFields, () => store.dispatch(loadAllUsersAgain()));
