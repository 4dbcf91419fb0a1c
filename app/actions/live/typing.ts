import {getProfilesByIds} from '@/actions/users/profiles';
import {getStatusesByIds} from '@/actions/users/statuses';
import {General} from '@/model/general';
import {perServices} from '@/services';
import {getCurrentChannelStats} from '@/store/selectors/channels/channels';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';
import type {TypingData} from '@/store/slices/typing';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {EventActions, EventHandler} from './events/event_types';

/** Returns NaN for a missing setting, which fails every comparison. */
const getNumber = (state: GlobalState, setting: string): number => Number.parseInt(getConfig(state)[setting] ?? '', 10);

/** The shortest time between two signals of a user who keeps typing. */
const getTypingIntervalMs = (state: GlobalState) => getNumber(state, 'TimeBetweenUserTypingUpdatesMilliseconds');

const getLastSignal = perServices('last typing signal', () => ({sentAt: 0}));

/** Tells the server that the user is typing, as often as its configuration allows. Does nothing in large channels. */
export const userTyping =
    (channelId: string, parentPostId: string): Thunk =>
    (_dispatch, getState, services) => {
        const state = getState();
        const lastSignal = getLastSignal(services);
        const now = Date.now();
        const memberCount = getCurrentChannelStats(state)?.member_count ?? 0;
        if (
            state.websocket.connected &&
            // The difference is negative if the clock was set back.
            Math.abs(now - lastSignal.sentAt) > getTypingIntervalMs(state) &&
            memberCount < getNumber(state, 'MaxNotificationsPerChannel') &&
            getConfig(state).EnableUserTypingMessages === 'true'
        ) {
            services.webSocket.userTyping(channelId, parentPostId);
            lastSignal.sentAt = now;
        }
    };

/** The next signal of a user who keeps typing comes a little late: it waits for a key, and then for the network. */
const SIGNAL_DELAY_MS = 1000;

/** The timers that remove users who have stopped typing, by channel or thread and user. */
const getTypingTimers = perServices('typing timers', () => new Map<string, ReturnType<typeof setTimeout>>());

const stopTypingLater =
    (data: TypingData): Thunk =>
    (dispatch, getState, services) => {
        const timers = getTypingTimers(services);
        const key = `${data.id} ${data.userId}`;
        const stop = () => {
            timers.delete(key);
            dispatch({type: 'stop_typing', data});
        };
        clearTimeout(timers.get(key));
        timers.set(key, setTimeout(stop, getTypingIntervalMs(getState()) + SIGNAL_DELAY_MS));
    };

/**
 * Shows another user as typing in the current channel or one of its threads, until no more events arrive. Also loads
 * the user's profile if it is not stored, and the status unless it is "online". Ignores other channels.
 */
export const handleUserTypingEvent: EventHandler<'typing'> =
    ({data: {user_id: userId, parent_id: parentId = ''}, broadcast: {channel_id: channelId = ''}}) =>
    (_dispatch, getState) => {
        const state = getState();
        if (channelId !== getCurrentChannelId(state)) {
            return [];
        }
        const data = {id: channelId + parentId, userId, now: Date.now()};
        const isTyping = userId in (state.entities.typing[data.id] ?? {});
        // The store changes only when a user starts or stops typing.
        const actions: EventActions = isTyping ? [] : [{type: 'typing', data}];
        actions.push(stopTypingLater(data));
        if (!getUser(state, userId) && userId !== getCurrentUserId(state)) {
            actions.push(getProfilesByIds([userId]));
        }
        if (!isTyping && getStatusForUserId(state, userId) !== General.ONLINE) {
            actions.push(getStatusesByIds([userId]));
        }
        return actions;
    };
