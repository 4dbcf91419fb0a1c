/*
 * Answers read requests for groups from the maps and link lists in the chat's db. The team and
 * channel routes resolve the id in the path first, turn the matching link rows into group records,
 * and then apply the optional filter on allow_reference. Answers have different shapes: a bare
 * array, an object with a total count, or groups keyed by channel id.
 */
import type {GroupRecord} from '@/model/groups';
import {type Ctx, hasQueryFlag, paginate, type Routes, readPaging, userIdFromPath} from '../http';
import {channelFromPath} from './channels/channels';
import {teamFromPath} from './teams';

/** The groups of users, which clients can only read: all of them, or those of a user, a team or a channel. */
export const groups: Routes = (api, chat) => {
    const {db} = chat;

    const filterAllowed = (c: Ctx, found: GroupRecord[]) =>
        hasQueryFlag(c, 'filter_allow_reference') ? found.filter(group => group.allow_reference) : found;

    // A link whose group is not in db.groups adds an empty array, which flatMap drops, so no
    // undefined gets into the result.
    const getLinkedGroups = (links: Array<{group_id: string}>) =>
        links.flatMap(link => db.groups.get(link.group_id) ?? []);

    const getGroupsOfChannel = (c: Ctx, channelId: string) =>
        filterAllowed(c, getLinkedGroups(db.groupChannels.filter(link => link.channel_id === channelId)));

    const sendGroups = (c: Ctx, found: GroupRecord[]) => c.json({groups: found, total_group_count: found.length});

    api.get('/groups', c => {
        // A missing or non-numeric since becomes 0, the same value that a group without update_at
        // gets, so such groups still pass.
        const since = Number(c.req.query('since')) || 0;
        const changed = [...db.groups.values()].filter(({update_at = 0}) => update_at >= since);
        const found = filterAllowed(c, changed);
        // Pages are cut after both filters. With a page size of 0 the whole array is sent.
        return c.json(readPaging(c).size ? paginate(c, found) : found);
    });

    api.get('/users/:user_id/groups', c => {
        const userId = userIdFromPath(c);
        return c.json([...db.groups.values()].filter(group => db.groupMembers.get(group.id)?.has(userId)));
    });

    api.get('/teams/:team_id/groups', c => {
        const {id} = teamFromPath(chat, c);
        return sendGroups(c, filterAllowed(c, getLinkedGroups(db.groupTeams.filter(link => link.team_id === id))));
    });

    api.get('/teams/:team_id/groups_by_channels', c => {
        const {id} = teamFromPath(chat, c);
        // The Set keeps a channel with several linked groups from being looked up more than once.
        const channels = new Set(db.groupChannels.filter(link => link.team_id === id).map(link => link.channel_id));
        return c.json({
            groups: Object.fromEntries(Array.from(channels, channel => [channel, getGroupsOfChannel(c, channel)])),
        });
    });

    api.get('/channels/:channel_id/groups', c => sendGroups(c, getGroupsOfChannel(c, channelFromPath(chat, c).id)));
};
