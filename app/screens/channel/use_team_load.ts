import type {Load} from '@/actions/loads';
import {teamChannels} from '@/actions/teams/open_team';
import {selectDefaultTeam} from '@/actions/teams/switch_team';
import {useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getCurrentTeam} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';

/** Returns the id of the current team. Empty if there is none, or if it was archived. */
export const getOpenTeamId = (state: GlobalState): string => {
    const team = getCurrentTeam(state);
    return team && !team.delete_at ? team.id : '';
};

const defaultTeam: Load = {
    key: 'default team',
    async run(dispatch) {
        await dispatch(selectDefaultTeam());
        return {data: true};
    },
};

/**
 * Returns the load that fetches the channels of the current team and opens one, without starting it. Without a team,
 * the load selects one. Undefined until the user is known.
 */
export function useTeamLoad(): Load | undefined {
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getOpenTeamId);
    // On a new device, the user is known only after the first responses.
    if (!userId) {
        return undefined;
    }
    return teamId ? teamChannels(teamId) : defaultTeam;
}
