import type {CallParticipant, VoiceCall} from '@/model/calls';
import type {CallsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, patch, put} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';

type CallUser = {data: {channelId: string; userId: string}};

export interface CallsTypes {
    RECEIVED_CALLS: {data: {calls: Record<string, VoiceCall>; enabled: Record<string, boolean>}};
    RECEIVED_CALL_STARTED: {data: VoiceCall};
    /** `data` is the id of the channel. */
    RECEIVED_CHANNEL_CALL_ENABLED: {data: string};
    /** `data` is the id of the channel. */
    RECEIVED_CHANNEL_CALL_DISABLED: {data: string};
    RECEIVED_CHANNEL_CALL_SCREEN_ON: CallUser;
    RECEIVED_CHANNEL_CALL_SCREEN_OFF: {data: {channelId: string}};
    RECEIVED_JOINED_CALL: CallUser;
    RECEIVED_LEFT_CALL: CallUser;
    /** `data` is the id of the channel. */
    RECEIVED_MYSELF_JOINED_CALL: {data: string};
    RECEIVED_MYSELF_LEFT_CALL: NoData;
    /** `data` says whether the microphone on this device is on. */
    RECEIVED_MYSELF_UNMUTED: {data: boolean};
    RECEIVED_MUTE_USER_CALL: CallUser;
    RECEIVED_UNMUTE_USER_CALL: CallUser;
    /** `data` says whether the media of the joined call gets through. */
    RECEIVED_CALL_CONNECTED: {data: boolean};
    SET_SCREENSHARE_URL: {data: string};

    /* Unused: only app/unused dispatches these, if anything. */
    RECEIVED_CALL_FINISHED: {data: {channelId: string}};
}

type Calls = ById<VoiceCall>;

const changeParticipant =
    (fields: Partial<CallParticipant>) =>
    (calls: Calls, {data: {channelId, userId}}: CallUser): Calls => {
        const participants = calls[channelId]?.participants;
        return participants ? patch(calls, channelId, {participants: patch(participants, userId, fields)}) : calls;
    };

/** The voice calls of each channel, and the one that this user is in. */
export const calls = combineReducers<CallsState>({
    calls: slice<Calls>(
        {},
        {
            RECEIVED_CALLS: (_, {data}) => data.calls,
            RECEIVED_CALL_STARTED: (calls, {data}) => put(calls, data.channelId, data),
            RECEIVED_CALL_FINISHED: (calls, {data}) => drop(calls, data.channelId),
            LEAVE_CHANNEL: (calls, {data}) => drop(calls, data.id),
            RECEIVED_JOINED_CALL: (calls, {data: {channelId, userId}}) => {
                const joined = {id: userId, muted: true};
                return patch(calls, channelId, {participants: {...calls[channelId]?.participants, [userId]: joined}});
            },
            RECEIVED_LEFT_CALL: (calls, {data: {channelId, userId}}) => {
                const present = calls[channelId]?.participants ?? {};
                const participants = drop(present, userId);
                if (participants === present) {
                    return calls;
                }
                return Object.keys(participants).length
                    ? patch(calls, channelId, {participants})
                    : drop(calls, channelId);
            },
            RECEIVED_MUTE_USER_CALL: changeParticipant({muted: true}),
            RECEIVED_UNMUTE_USER_CALL: changeParticipant({muted: false}),
            RECEIVED_CHANNEL_CALL_SCREEN_ON: (calls, {data: {channelId, userId}}) =>
                calls[channelId]?.participants[userId] ? patch(calls, channelId, {screenOn: userId}) : calls,
            RECEIVED_CHANNEL_CALL_SCREEN_OFF: (calls, {data}) => patch(calls, data.channelId, {screenOn: ''}),
        },
    ),
    enabled: slice<ById<boolean>>(
        {},
        {
            RECEIVED_CALLS: (_, {data}) => data.enabled,
            RECEIVED_CHANNEL_CALL_ENABLED: (enabled, {data}) => put(enabled, data, true),
            RECEIVED_CHANNEL_CALL_DISABLED: (enabled, {data}) => put(enabled, data, false),
            // Events of the channel no longer arrive. After another join, its calls are loaded again.
            LEAVE_CHANNEL: (enabled, {data}) => drop(enabled, data.id),
        },
    ),
    isLoaded: slice<boolean>(false, {RECEIVED_CALLS: () => true}),
    // The state of this device's call client. Server events don't change it.
    joined: slice('', {
        RECEIVED_MYSELF_JOINED_CALL: (_, {data}) => data,
        RECEIVED_MYSELF_LEFT_CALL: () => '',
    }),
    isConnected: slice<boolean>(false, {
        RECEIVED_MYSELF_LEFT_CALL: () => false,
        RECEIVED_CALL_CONNECTED: (_, {data}) => data,
    }),
    isUnmuted: slice<boolean>(false, {
        RECEIVED_MYSELF_LEFT_CALL: () => false,
        RECEIVED_MYSELF_UNMUTED: (_, {data}) => data,
    }),
    screenShareURL: slice('', {
        RECEIVED_MYSELF_JOINED_CALL: () => '',
        RECEIVED_MYSELF_LEFT_CALL: () => '',
        SET_SCREENSHARE_URL: (_, {data}) => data,
    }),
});
