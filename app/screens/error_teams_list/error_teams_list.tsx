/*
 * Offers a retry after the user's teams failed to load. The load fetches the user, marks the
 * server as connected and enters a team. The screen runs it through useLoad, and the retry button
 * repeats it through useRefresh, with a spinner while that is refreshing. A top bar button starts
 * the logout.
 */
import type {Load} from '@/actions/loads';
import {connection} from '@/actions/server/device';
import {confirmLogout} from '@/actions/session/confirm_logout';
import {loadMe} from '@/actions/session/load_me';
import {enterFirstTeam} from '@/actions/teams/switch_team';
import {FailedNetworkAction} from '@/components/kit/states/failed_network_action';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useLoad} from '@/hooks/use_load';
import {useRefresh} from '@/hooks/use_refresh';
import {useText} from '@/i18n/use_text';
import {useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch} from '@/store/react';

const userAndTeams: Load = {
    key: 'user and teams',
    async run(dispatch) {
        const result = await dispatch(loadMe());
        // Without data, neither the connection is marked nor a team entered.
        if (result.data) {
            dispatch(connection(true));
            // Awaited, so the load doesn't count as finished before this action has ended.
            await dispatch(enterFirstTeam());
        }
        // Returned after a failure too, so that the caller gets the error.
        return result;
    },
};

/**
 * Shown in place of the main screen after the user's teams could not be loaded. Repeats this by itself, and opens a team
 * when it succeeds.
 */
export function ErrorTeamsList() {
    const text = useText();
    const dispatch = useDispatch();
    const {retry} = useLoad(userAndTeams);
    const {refreshing, onRefresh} = useRefresh(retry);

    useTopBarButtons(id => {
        if (id === 'logout') {
            dispatch(confirmLogout());
        }
    });

    return refreshing ? (
        <LoadingSpinner />
    ) : (
        <FailedNetworkAction
            onRetry={onRefresh}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={text('mobile.failed_network_action.teams_description')}
        />
    );
}
