import {useState} from 'react';
import {useDispatch, useStore} from 'react-redux';
import {connection} from '@/actions/server/device';
import {logout} from '@/actions/session/logout';
import {loadMe} from '@/actions/session/session';
import {selectDefaultTeam} from '@/actions/teams/team_selection';
import {FailedNetworkAction} from '@/components/failed_network_action';
import {LoadingSpinner} from '@/components/loading_spinner';
import {SafeAreaLayout} from '@/components/safe_area_layout';
import {ThemedStatusBar} from '@/components/themed_status_bar';
import {useText} from '@/i18n/use_text';
import {resetToChannel} from '@/navigation/helpers';
import {useTopBarButtons} from '@/navigation/screen_context';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';

/** Stands in place of the channels while nobody knows the user's teams. */
export function ErrorTeamsList() {
    const text = useText();
    const dispatch = useDispatch<AppDispatch>();
    const {getState} = useStore<GlobalState>();
    const [loading, setLoading] = useState(false);

    useTopBarButtons(id => {
        if (id === 'logout') {
            dispatch(logout());
        }
    });

    const getUserInfo = async () => {
        setLoading(true);
        dispatch(connection(true));
        await dispatch(loadMe());
        // The button beside it works all the while: by now there may be nobody left to show channels to.
        if (getCurrentUserId(getState())) {
            dispatch(selectDefaultTeam());
            resetToChannel({disableTermsModal: true});
        } else {
            setLoading(false);
        }
    };

    return (
        <SafeAreaLayout excludeHeader>
            <ThemedStatusBar />
            {loading ? (
                <LoadingSpinner />
            ) : (
                <FailedNetworkAction
                    onRetry={getUserInfo}
                    errorTitle={text('mobile.failed_network_action.teams_title')}
                    errorMessage={text('mobile.failed_network_action.teams_description')}
                />
            )}
        </SafeAreaLayout>
    );
}
