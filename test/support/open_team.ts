import * as actions from '@/actions/teams/open_team';
import {selectTeam} from '@/actions/teams/switch_team';
import {getAllChannels, getChannelByName} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getCurrentTeam, getTeamByName} from '@/store/selectors/teams';
import type {TestApp} from './test_app';
import {watchTraffic} from './traffic';

/**
 * Signs in a user, and opens the team Alpha, as the main screen does. Returns the app, and the functions of
 * `watchTraffic` for the requests that it sends from then on.
 */
export async function openTeam(chat: {signIn: (username: string) => Promise<TestApp>}, username: string) {
    const app = await chat.signIn(username);
    const traffic = watchTraffic(app);
    const teamId = getTeamByName(app.getState(), 'alpha')?.id ?? '';
    await app.dispatch(selectTeam(teamId));
    await app.dispatch(actions.openTeam(teamId));
    await traffic.settle();
    traffic.take();
    return {
        ...app,
        ...traffic,
        teamId,
        idOf: (name: string) => getChannelByName(app.getState(), name)?.id ?? '',
        /** Returns the open team and channel, such as "alpha/town-square". */
        getPlace() {
            const state = app.getState();
            return `${getCurrentTeam(state)?.name}/${getAllChannels(state)[getCurrentChannelId(state)]?.name}`;
        },
    };
}
