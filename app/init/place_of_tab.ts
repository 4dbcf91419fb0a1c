import {readTabText, writeTabText} from '@platform/tab_storage';
import {selectChannel} from '@/actions/channels/channel_view';
import {handleNotViewingGlobalThreadsScreen, handleViewingGlobalThreadsScreen} from '@/actions/threads/threads_screen';
import {batchActions} from '@/store/actions';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getTeamMemberships} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {AppStore} from '@/store/store';

const KEY = 'place';

const getPlace = (state: GlobalState): string =>
    [
        getCurrentUserId(state),
        getCurrentTeamId(state),
        getCurrentChannelId(state),
        getViewingGlobalThreads(state) ? 'threads' : '',
    ].join(' ');

/**
 * Returns to what this tab showed before the page was reloaded, and remembers from then on what it shows. The stored
 * state can have the channel of another tab, because all tabs share it. Call this once it is restored.
 */
export function keepPlaceOfTab({dispatch, getState, subscribe}: AppStore): void {
    const state = getState();
    let place = readTabText(KEY);
    const [userId = '', teamId = '', channelId = '', threads] = place.split(' ');
    const channel = getStoredChannel(state, channelId);
    const isMember = getMyChannelMember(state, channelId) && getTeamMemberships(state)[teamId];
    if (place !== getPlace(state) && userId === getCurrentUserId(state) && channel && isMember) {
        dispatch(
            batchActions([
                {type: 'SELECT_TEAM', data: teamId},
                selectChannel(channelId, {channel, teamId}),
                threads ? handleViewingGlobalThreadsScreen() : handleNotViewingGlobalThreadsScreen(),
            ]),
        );
    }
    subscribe(() => {
        const next = getPlace(getState());
        if (next !== place) {
            place = next;
            writeTabText(KEY, place);
        }
    });
}
