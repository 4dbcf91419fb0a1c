import {callServer, withRetry} from '@/actions/server_call';
import {untilAnswered, wait} from '@/actions/until_answered';
import {perServices} from '@/services';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {drop, sameContent} from '@/utils/records';

/** All memberships except the current team's, whose counts are computed from its channels. */
const getOthers = (state: GlobalState) => drop(getTeamMemberships(state), getCurrentTeamId(state));

const recountsOf = perServices('team recounts', () => ({requested: 0, isRunning: false}));

/** The pause between two requests while new posts keep arriving in other teams. */
const PAUSE_MS = 1000;

/** Loads the unread counts of the other teams. Repeats the request when the counts changed during it. */
export const recountTeams = (): Thunk<Promise<void>> => async (dispatch, getState, services) => {
    const recounts = recountsOf(services);
    recounts.requested += 1;
    if (recounts.isRunning) {
        return;
    }
    recounts.isRunning = true;
    const request = async () => {
        const {requested} = recounts;
        const before = getOthers(getState());
        const call = callServer(client => client.getMyTeamUnreads(), {report: false});
        const {data} = await dispatch(withRetry(call, untilAnswered()));
        return {data, isOutdated: requested !== recounts.requested || !sameContent(before, getOthers(getState()))};
    };
    let result = await request();
    while (result.data && result.isOutdated) {
        await wait(PAUSE_MS);
        result = await request();
    }
    recounts.isRunning = false;
    if (result.data) {
        dispatch({type: 'RECEIVED_MY_TEAM_UNREADS', data: result.data});
    }
};

/**
 * Loads the unread counts of the other teams again if the channel may belong to one of them. Call it after a channel
 * was read, archived or left, as the store may not know how many of its posts were unread.
 */
export const recountTeamOf =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        const channel = getAllChannels(getState())[channelId];
        if (!channel || channel.team_id in getOthers(getState())) {
            dispatch(recountTeams());
        }
    };
