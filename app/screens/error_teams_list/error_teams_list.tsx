import {useEffect, useEffectEvent, useState} from 'react';
import {connection} from '@/actions/server/device';
import {withRetry} from '@/actions/server_call';
import {loadMe} from '@/actions/session/load_me';
import {logout} from '@/actions/session/logout';
import {enterFirstTeam} from '@/actions/teams/select_team';
import {SHORT_DELAY_MS, untilAnswered} from '@/actions/until_answered';
import {FailedNetworkAction} from '@/components/kit/states/failed_network_action';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useText} from '@/i18n/use_text';
import {useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch} from '@/store/react';
import type {RetryPolicy} from '@/utils/retry';

/** Stands in place of the channels while nobody knows the user's teams, and gives way to them once the server answers. */
export function ErrorTeamsList() {
    const text = useText();
    const dispatch = useDispatch();
    const [loading, setLoading] = useState(false);

    useTopBarButtons(id => {
        if (id === 'logout') {
            dispatch(logout());
        }
    });

    const load = async (retryPolicy: RetryPolicy) => {
        const {data} = await dispatch(withRetry(loadMe(), retryPolicy));
        if (data) {
            dispatch(connection(true));
            await dispatch(enterFirstTeam());
        }
    };
    const wait = useEffectEvent((isShown: () => boolean) => load(untilAnswered(isShown, SHORT_DELAY_MS)));
    useEffect(() => {
        let isShown = true;
        wait(() => isShown);
        return () => {
            isShown = false;
        };
    }, []);

    const retry = async () => {
        setLoading(true);
        await load({retries: 0});
        setLoading(false);
    };

    return loading ? (
        <LoadingSpinner />
    ) : (
        <FailedNetworkAction
            onRetry={retry}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={text('mobile.failed_network_action.teams_description')}
        />
    );
}
