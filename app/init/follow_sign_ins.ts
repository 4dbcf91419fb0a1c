import {announceSignIn, onSignIn} from '@platform/sign_ins';
import {AppEventEmitter} from '@/model/events';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getMyTeams} from '@/store/selectors/teams';
import {type AppStore, type Persistor, waitForHydration} from '@/store/store';
import {waitForState} from '@/store/wait_for_state';

/**
 * Reloads the page when somebody else than its user signs in in another tab: all tabs share one session. What the user
 * has typed is saved for them, as whenever a page is closed.
 */
export const followSignIns = (store: AppStore): void =>
    onSignIn(userId =>
        waitForHydration(store, () => {
            if (getCurrentUserId(store.getState()) !== userId) {
                location.reload();
            }
        }),
    );

/** Tells the other tabs who has signed in here. The current team is stored before, because share pages need it. */
export function announceSignIns(store: AppStore, persistor: Persistor): void {
    AppEventEmitter.on('signed_in', async () => {
        const userId = getCurrentUserId(store.getState());
        await waitForState(store, state => getCurrentTeamId(state) || !getMyTeams(state).length);
        await persistor.flush();
        announceSignIn(userId);
    });
}
