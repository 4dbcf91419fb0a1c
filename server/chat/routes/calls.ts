/*
 * Reports the voice call state of the user's channels and switches calls on or off per channel.
 * The state is built anew for each request from two maps in the database: the running calls and
 * the switches. A change of the switch is stored first and then published to the channel.
 */
import type {CallsChannelState} from '../../../app/client/calls';
import type {Chat} from '../chat';
import {invalidParam} from '../errors';
import {type Routes, readRecord, sendOk} from '../http';
import {assertCanManage, getMember} from '../rules/channels/channel_access';
import {channelFromPath} from './channels/channels';

/**
 * The switch and the call are independent: a channel without an entry in `callsEnabled` counts as
 * enabled, and `call` is left out entirely when none is running. `users` and `states` come from
 * the same array, so the same index means the same participant.
 */
function getCallState({db}: Chat, channelId: string): CallsChannelState {
    const call = db.calls.get(channelId);
    const participants = [...(call?.participants.values() ?? [])];
    return {
        channel_id: channelId,
        enabled: db.callsEnabled.get(channelId) ?? true,
        ...(call && {
            call: {
                users: participants.map(({userId}) => userId),
                states: participants.map(({unmuted}) => ({unmuted})),
                start_at: call.start_at,
                screen_sharing_id: call.sharerId ?? '',
                thread_id: call.post.id,
            },
        }),
    };
}

/** The state of the voice calls, and the switch that allows them in a channel. Users join a call over the websocket. */
export const calls: Routes = (plugins, chat) => {
    const {db, hub} = chat;
    const path = '/com.halvane.calls';

    plugins.get(`${path}/channels`, c => {
        const own = [...db.channelMembers].filter(([, members]) => members.has(c.get('user').id));
        return c.json(own.map(([id]) => getCallState(chat, id)));
    });

    // The list is empty because the server answers offers with its own address, so browsers need
    // no other server to find it.
    plugins.get(`${path}/config`, c => c.json({ICEServers: []}));

    plugins.post(`${path}/:channel_id`, async c => {
        const channel = channelFromPath(chat, c);
        const {enabled} = await readRecord(c);
        // Only real booleans pass. A text such as "false" would otherwise count as true below.
        if (typeof enabled !== 'boolean') {
            throw invalidParam('enabled');
        }
        // Both checks come before the change, so if one throws, the switch stays as it was and no
        // event goes out.
        getMember(chat, channel.id, c.get('user').id);
        assertCanManage(chat, c.get('user'), channel, 'properties');
        db.callsEnabled.set(channel.id, enabled);
        const event = enabled ? 'channel_enable_voice' : 'channel_disable_voice';
        hub.publish(`custom_com.halvane.calls_${event}`, {}, {channel_id: channel.id});
        return sendOk(c);
    });
};
