import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from '../../chat';
import {forbidden, invalidParam} from '../../errors';
import {type Ctx, done, type Fields, flag, type Routes, readRecord, readTexts, text} from '../../http';
import {demandManaging, readableChannel} from '../../rules/channels/channel_access';
import {countByGroup, statsOf, timezonesOf} from '../../rules/channels/channel_stats';
import {
    archiveChannel,
    type ChannelPatch,
    createChannel,
    restoreChannel,
    setChannelType,
    type TeamChannelType,
    updateChannel,
} from '../../rules/channels/channels';
import {createDirectChannel, createGroupChannel} from '../../rules/channels/conversations';
import {demand} from '../../rules/users/permissions';
import {getUser} from '../../rules/users/users';

/** The channel that the path names, when whoever asks may read it. */
export const channelOf = (chat: Chat, c: Ctx): ChannelRecord =>
    readableChannel(chat, c.get('user'), c.req.param('channel_id') ?? '');

function readType(body: Fields, name: string): TeamChannelType {
    const type = text(body, name);
    if (type !== 'O' && type !== 'P') {
        throw invalidParam(name);
    }
    return type;
}

const TEXTS = ['name', 'display_name', 'header', 'purpose'] as const;

/** Clients may send the whole channel back: what is not theirs to change is passed over. */
const readPatch = (body: Fields, fields: ReadonlyArray<keyof ChannelPatch> = TEXTS): ChannelPatch =>
    Object.fromEntries(fields.filter(name => body[name] !== undefined).map(name => [name, text(body, name)]));

export const channels: Routes = (api, chat) => {
    api.post('/channels', async c => {
        const body = await readRecord(c);
        const type = readType(body, 'type');
        const team_id = text(body, 'team_id');
        const permission = type === 'O' ? 'create_public_channel' : 'create_private_channel';
        demand(chat, c.get('user'), permission, {teamId: team_id});
        const texts = {name: text(body, 'name'), display_name: text(body, 'display_name')};
        return c.json(createChannel(chat, c.get('user'), {...readPatch(body), ...texts, type, team_id}), 201);
    });

    api.post('/channels/direct', async c => {
        const ids = await readTexts(c);
        const user = c.get('user');
        demand(chat, user, 'create_direct_channel');
        const [a, b] = ids.map(id => getUser(chat, id));
        if (!a || !b || ids.length !== 2) {
            throw invalidParam('user_ids');
        }
        if (a !== user && b !== user) {
            throw forbidden();
        }
        return c.json(createDirectChannel(chat, user, a === user ? b : a), 201);
    });

    api.post('/channels/group', async c => {
        const user = c.get('user');
        demand(chat, user, 'create_group_channel');
        const others = (await readTexts(c)).map(id => getUser(chat, id));
        return c.json(createGroupChannel(chat, user, others), 201);
    });

    api.get('/channels/:channel_id', c => c.json(channelOf(chat, c)));

    const managed = (c: Ctx, what: Parameters<typeof demandManaging>[3]) => {
        const channel = channelOf(chat, c);
        demandManaging(chat, c.get('user'), channel, what);
        return channel;
    };

    const change = async (c: Ctx) => {
        const channel = managed(c, 'properties');
        const patch = readPatch(await readRecord(c), channel.team_id ? TEXTS : ['header']);
        updateChannel(chat, c.get('user'), channel, patch);
        return c.json(channel);
    };
    api.put('/channels/:channel_id', change);
    api.put('/channels/:channel_id/patch', change);

    const changeType = (c: Ctx, type: TeamChannelType) => {
        const channel = managed(c, 'properties');
        const permission = type === 'P' ? 'convert_public_channel_to_private' : 'manage_team';
        demand(chat, c.get('user'), permission, {channelId: channel.id});
        setChannelType(chat, c.get('user'), channel, type);
        return c.json(channel);
    };
    api.post('/channels/:channel_id/convert', c => changeType(c, 'P'));
    api.put('/channels/:channel_id/privacy', async c => changeType(c, readType(await readRecord(c), 'privacy')));

    api.delete('/channels/:channel_id', c => {
        archiveChannel(chat, c.get('user'), managed(c, 'life'));
        return done(c);
    });

    api.post('/channels/:channel_id/restore', c => {
        const channel = channelOf(chat, c);
        demand(chat, c.get('user'), 'manage_team', {teamId: channel.team_id});
        restoreChannel(chat, c.get('user'), channel);
        return done(c);
    });

    api.get('/channels/:channel_id/stats', c => c.json(statsOf(chat, channelOf(chat, c))));
    api.get('/channels/:channel_id/timezones', c => c.json(timezonesOf(chat, channelOf(chat, c))));
    api.get('/channels/:channel_id/member_counts_by_group', c =>
        c.json(countByGroup(chat, channelOf(chat, c), flag(c, 'include_timezones'))),
    );
};
