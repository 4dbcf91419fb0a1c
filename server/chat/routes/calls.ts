import {invalidParam} from '../errors';
import {done, type Routes, readRecord} from '../http';
import {demandManaging, getMember} from '../rules/channel_access';
import {channelOf} from './channels';

export const calls: Routes = (plugins, chat) => {
    const {db, hub} = chat;
    const path = '/com.halvane.calls';

    plugins.get(`${path}/channels`, c => {
        const own = [...db.callsEnabled].filter(([id]) => db.channelMembers.get(id)?.has(c.get('user').id));
        return c.json(own.map(([channel_id, enabled]) => ({channel_id, enabled})));
    });

    plugins.get(`${path}/config`, c => c.json({ICEServers: []}));

    plugins.post(`${path}/:channel_id`, async c => {
        const channel = channelOf(chat, c);
        const {enabled} = await readRecord(c);
        if (typeof enabled !== 'boolean') {
            throw invalidParam('enabled');
        }
        getMember(chat, channel.id, c.get('user').id);
        demandManaging(chat, c.get('user'), channel, 'properties');
        db.callsEnabled.set(channel.id, enabled);
        const event = enabled ? 'channel_enable_voice' : 'channel_disable_voice';
        hub.publish(`custom_com.halvane.calls_${event}`, {}, {channel_id: channel.id});
        return done(c);
    });
};
