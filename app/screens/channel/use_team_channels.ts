import {useEffect, useRef, useState} from 'react';
import {openTeam} from '@/actions/teams/open_team';
import {selectDefaultTeam} from '@/actions/teams/select_team';
import {RuntimeState} from '@/runtime_state';
import {useSelector, useStore} from '@/store/react';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';

const getOpenTeamId = (state: GlobalState): string => {
    const team = getCurrentTeam(state);
    return team && !team.delete_at ? team.id : '';
};

/** Sees to it that there are a team and a channel on the screen, and that the app knows what is new in them. */
export function useTeamChannels() {
    const {dispatch, getState} = useStore();
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getOpenTeamId);
    const channelId = useSelector(state => (getOpenTeamId(state) ? getCurrentChannelId(state) : ''));
    const [hasFailed, setFailed] = useState(false);
    const loadedTeam = useRef('');

    const load = async () => {
        loadedTeam.current = teamId;
        setFailed(false);
        if (!teamId) {
            dispatch(selectDefaultTeam());
        } else if (RuntimeState.getStartFromNotification()) {
            // The notification has opened a channel and loads the team.
            RuntimeState.setStartFromNotification(false);
        } else {
            const {error} = await dispatch(openTeam(teamId));
            if (teamId === getCurrentTeamId(getState())) {
                setFailed(error !== undefined);
            }
        }
    };
    const hasChannel = channelId !== '';
    // biome-ignore lint/correctness/useExhaustiveDependencies: a team is loaded when it opens, and when it shows nothing
    useEffect(() => {
        // While the app begins anew there is no user for a moment.
        if (userId && !(hasChannel && teamId === loadedTeam.current)) {
            load();
        }
    }, [userId, teamId, hasChannel]);
    return {channelId, hasFailed, load};
}
