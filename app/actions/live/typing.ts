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
import type {Consequences, EventHandler} from './events';

/** NaN, which no time exceeds and no count stays below, when the server does not say. */
const getNumber = (state: GlobalState, setting: string): number => Number.parseInt(getConfig(state)[setting] ?? '', 10);

/** How long someone who typed counts as typing, in milliseconds. */
const getTypingInterval = (state: GlobalState) => getNumber(state, 'TimeBetweenUserTypingUpdatesMilliseconds');

const signalsOf = perServices(() => ({lastSentAt: 0}));

/** Lets the others know that the user is writing, as often as the server wants to hear it. */
export const userTyping =
    (channelId: string, parentPostId: string): Thunk =>
    (_dispatch, getState, services) => {
        const state = getState();
        const signals = signalsOf(services);
        const now = Date.now();
        const memberCount = getCurrentChannelStats(state)?.member_count ?? 0;
        if (
            state.websocket.connected &&
            now - signals.lastSentAt > getTypingInterval(state) &&
            memberCount < getNumber(state, 'MaxNotificationsPerChannel') &&
            getConfig(state).EnableUserTypingMessages === 'true'
        ) {
            services.webSocket.userTyping(channelId, parentPostId);
            signals.lastSentAt = now;
        }
    };

/** For each place and user, the end that is due unless they type on. */
const stopsOf = perServices(() => new Map<string, ReturnType<typeof setTimeout>>());

const stopTypingLater =
    (data: TypingData): Thunk =>
    (dispatch, getState, services) => {
        const stops = stopsOf(services);
        const key = `${data.id} ${data.userId}`;
        const stop = () => {
            stops.delete(key);
            dispatch({type: 'stop_typing', data});
        };
        clearTimeout(stops.get(key));
        stops.set(key, setTimeout(stop, getTypingInterval(getState())));
    };

export const handleUserTypingEvent: EventHandler<'typing'> =
    ({data: {user_id: userId, parent_id: parentId = ''}, broadcast: {channel_id: channelId = ''}}) =>
    (_dispatch, getState) => {
        const state = getState();
        if (channelId !== getCurrentChannelId(state)) {
            return [];
        }
        const data = {id: channelId + parentId, userId, now: Date.now()};
        const isTyping = userId in (state.entities.typing[data.id] ?? {});
        // Who types on is no news to the store.
        const consequences: Consequences = isTyping ? [] : [{type: 'typing', data}];
        consequences.push(stopTypingLater(data));
        if (!getUser(state, userId) && userId !== getCurrentUserId(state)) {
            consequences.push(getProfilesByIds([userId]));
        }
        if (!isTyping && getStatusForUserId(state, userId) !== General.ONLINE) {
            consequences.push(getStatusesByIds([userId]));
        }
        return consequences;
    };
