import {insist, quietCall} from '@/actions/frame';
import {untilAnswered, wait} from '@/actions/until_answered';
import {perServices} from '@/services';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {drop, sameContent} from '@/utils/records';

/** The current team's counts follow from its channels. */
const getOthers = (state: GlobalState) => drop(getTeamMemberships(state), getCurrentTeamId(state));

const recountsOf = perServices(() => ({wanted: 0, isRunning: false}));

/** Milliseconds between two answers, as long as people go on writing in other teams. */
const PAUSE = 1000;

/** Asks what is unread in the other teams, until nothing happens in them while the answer is on its way. */
const recountTeams = (): Thunk<Promise<void>> => async (dispatch, getState, services) => {
    const recounts = recountsOf(services);
    recounts.wanted += 1;
    if (recounts.isRunning) {
        return;
    }
    recounts.isRunning = true;
    const ask = async () => {
        const {wanted} = recounts;
        const asked = getOthers(getState());
        const call = quietCall(client => client.getMyTeamUnreads());
        const {data} = await dispatch(insist(call, untilAnswered()));
        return {data, isOutdated: wanted !== recounts.wanted || !sameContent(asked, getOthers(getState()))};
    };
    let answer = await ask();
    while (answer.data && answer.isOutdated) {
        await wait(PAUSE);
        answer = await ask();
    }
    recounts.isRunning = false;
    if (answer.data) {
        dispatch({type: 'RECEIVED_MY_TEAM_UNREADS', data: answer.data});
    }
};

/** Of a channel in another team, the store need not know how far the user has read it, and so what a reading changes. */
export const recountTeamOf =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        const channel = getAllChannels(getState())[channelId];
        if (!channel || (channel.team_id && channel.team_id !== getCurrentTeamId(getState()))) {
            dispatch(recountTeams());
        }
    };
