import {letTypeAhead} from '@platform/typed_ahead';
import {setChannelDisplayName, setChannelLoading} from '@/actions/channels/channel_view';
import {joinChannel} from '@/actions/channels/join_channel';
import {handleSelectChannel, startNavigation, watchPlace} from '@/actions/channels/switch_channel';
import {makeDirectChannel} from '@/actions/direct_messages/create_direct_message';
import {tell} from '@/alerts/alerts';
import {isDirectChannel} from '@/model/channels/channels';
import {showMainScreen} from '@/navigation/helpers';
import {perServices} from '@/services';
import {getCurrentUserId} from '@/store/selectors/current';
import type {ListedChannel} from '@/store/selectors/sidebar/channel_row';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';

/**
 * Creates the direct channel or joins the channel. Then opens it, unless the user has opened another one or gone on
 * writing since.
 */
const joinAndOpen =
    (channel: ListedChannel): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {id, display_name: displayName} = channel;
        if (isDirectChannel(channel)) {
            const {error} = await dispatch(makeDirectChannel(id));
            if (error) {
                tell({text: 'mobile.open_dm.error', values: {displayName}, error});
            }
            return;
        }
        const isLatest = dispatch(startNavigation());
        const {error} = await dispatch(joinChannel(getCurrentUserId(getState()), {channelId: id}));
        if (error) {
            tell({text: 'mobile.join_channel.error', values: {displayName}, error});
        } else if (isLatest()) {
            dispatch(handleSelectChannel(id));
        }
    };

/** Nobody can begin to write sooner. On a fast line, the placeholder would only flash. */
const PLACEHOLDER_DELAY_MS = 200;

/** The user can choose another channel before the first one has opened. */
const latestCoverOf = perServices('latest channel cover', latestOnly);

/**
 * Shows a placeholder until the next channel opens on a slow line. Otherwise, what the user writes would go to the
 * current one, whose text box is at the same place.
 */
const coverCurrentChannel =
    (displayName: string, opening: Promise<void>): Thunk =>
    (dispatch, _getState, services) => {
        const isLatest = latestCoverOf(services)();
        const isInPlace = dispatch(watchPlace());
        const timer = setTimeout(() => {
            if (isLatest() && isInPlace()) {
                dispatch(setChannelDisplayName(displayName));
                dispatch(setChannelLoading());
            }
        }, PLACEHOLDER_DELAY_MS);
        opening.finally(() => {
            clearTimeout(timer);
            if (isLatest()) {
                dispatch(setChannelDisplayName());
                dispatch(setChannelLoading(false));
            }
        });
    };

/**
 * Opens the channel of a pressed row, after joining or creating it if the user is not a member yet. The drawer closes
 * at once, without waiting for the server. If the server refuses, an alert is shown.
 */
export const selectChannel =
    (channelId: string, channel: ListedChannel | undefined): Thunk =>
    dispatch => {
        showMainScreen();
        if (channel?.fake) {
            const opening = dispatch(joinAndOpen(channel));
            letTypeAhead(opening);
            dispatch(coverCurrentChannel(channel.display_name, opening));
        } else {
            dispatch(handleSelectChannel(channelId));
        }
    };
