import type {GroupRecord} from '@/model/groups';
import {type Ctx, flag, paged, pageOf, type Routes, userIdOf} from '../http';
import {channelOf} from './channels/channels';
import {teamOf} from './teams';

export const groups: Routes = (api, chat) => {
    const {db} = chat;

    const allowed = (c: Ctx, found: GroupRecord[]) =>
        flag(c, 'filter_allow_reference') ? found.filter(group => group.allow_reference) : found;

    const resolve = (links: Array<{group_id: string}>) => links.flatMap(link => db.groups.get(link.group_id) ?? []);

    const ofChannel = (c: Ctx, channelId: string) =>
        allowed(c, resolve(db.groupChannels.filter(link => link.channel_id === channelId)));

    const list = (c: Ctx, found: GroupRecord[]) => c.json({groups: found, total_group_count: found.length});

    api.get('/groups', c => {
        const since = Number(c.req.query('since')) || 0;
        const changed = [...db.groups.values()].filter(({update_at = 0}) => update_at >= since);
        const found = allowed(c, changed);
        return c.json(pageOf(c).size ? paged(c, found) : found);
    });

    api.get('/users/:user_id/groups', c => {
        const userId = userIdOf(c);
        return c.json([...db.groups.values()].filter(group => db.groupMembers.get(group.id)?.has(userId)));
    });

    api.get('/teams/:team_id/groups', c => {
        const {id} = teamOf(chat, c);
        return list(c, allowed(c, resolve(db.groupTeams.filter(link => link.team_id === id))));
    });

    api.get('/teams/:team_id/groups_by_channels', c => {
        const {id} = teamOf(chat, c);
        const channels = new Set(db.groupChannels.filter(link => link.team_id === id).map(link => link.channel_id));
        return c.json({groups: Object.fromEntries(Array.from(channels, channel => [channel, ofChannel(c, channel)]))});
    });

    api.get('/channels/:channel_id/groups', c => list(c, ofChannel(c, channelOf(chat, c).id)));
};
