/*
 * Answers channel lists, searches and lookups by scanning all channels in memory. Most lists start
 * from `getVisibleChannels`, which applies the access rules and sorts by name. Routes then narrow
 * the result by archive state, type or search term, and cut it to a page or a fixed length. The
 * lookup by name and the membership routes do their own scans, because they follow other access
 * rules.
 */
import type {ChannelRecord} from '@/model/channels/types';
import {foldName} from '@/utils/fold_case';
import type {TeamRow} from '../../db';
import {notFound} from '../../errors';
import {type Ctx, hasQueryFlag, paginate, type Routes, readRecord, textField} from '../../http';
import {canRead} from '../../rules/channels/channel_access';
import {isInEveryTeam} from '../../rules/channels/team_channels';
import {assertVisible, findTeamByName} from '../../rules/teams';
import {teamFromPath} from '../teams';
import {editableUserFromPath} from '../users/users';

const byName = (a: ChannelRecord, b: ChannelRecord) => a.display_name.localeCompare(b.display_name);

/**
 * Takes the term first, so that the result can be passed to `filter`. The term may be anywhere in
 * either name: "lan" finds "planning". A term that folds to an empty text matches every channel.
 */
const matchesTerm =
    (term: string) =>
    ({name, display_name}: ChannelRecord): boolean =>
        [name, display_name].some(text => foldName(text).includes(foldName(term.trim())));

/**
 * Lists of channels, the search for channels, a channel by its name, and the user's memberships in a team's channels.
 */
export const channelLists: Routes = (api, chat) => {
    const {db} = chat;

    /** The user's own and all public channels of a team. With an empty id, the user's direct and group channels. */
    const getVisibleChannels = (c: Ctx, teamId: string) => {
        const user = c.get('user');
        // Spreading the values makes a new array, so sorting it leaves the order in the database
        // alone. Members see their channels of any type, while for others the channel must be
        // public and readable.
        return [...db.channels.values()]
            .filter(channel => channel.team_id === teamId)
            .filter(
                channel =>
                    db.channelMembers.get(channel.id)?.has(user.id) ||
                    (channel.type === 'O' && canRead(chat, user, channel)),
            )
            .sort(byName);
    };
    const getActiveChannels = (c: Ctx, teamId: string) =>
        getVisibleChannels(c, teamId).filter(({delete_at}) => !delete_at);
    const getArchivedChannels = (c: Ctx, teamId: string) =>
        getVisibleChannels(c, teamId).filter(({delete_at}) => delete_at);

    api.get('/channels', c => {
        // Without this parameter, the comparison with `undefined` matches no link's group, so no
        // channel is left out.
        const withoutGroup = c.req.query('not_associated_to_group');
        // Channels are sorted by name within each team, but the teams follow one another in the
        // database's order.
        const found = [...db.teams.keys()]
            .flatMap(teamId => getActiveChannels(c, teamId))
            .filter(({id}) => !db.groupChannels.some(link => link.channel_id === id && link.group_id === withoutGroup))
            .filter(channel => !(hasQueryFlag(c, 'exclude_default_channels') && isInEveryTeam(channel)));
        // The total counts all matches, not just those on this page, so clients can tell how many
        // pages there are.
        const page = paginate(c, found);
        return c.json(hasQueryFlag(c, 'include_total_count') ? {channels: page, total_count: found.length} : page);
    });

    api.get('/teams/:team_id/channels', c =>
        c.json(
            paginate(
                c,
                getActiveChannels(c, teamFromPath(chat, c).id).filter(({type}) => type === 'O'),
            ),
        ),
    );
    api.get('/teams/:team_id/channels/deleted', c =>
        c.json(paginate(c, getArchivedChannels(c, teamFromPath(chat, c).id))),
    );

    // `find` decides whether active or archived channels are searched. Both searches return all
    // matches without paging.
    const search = async (c: Ctx, find: typeof getActiveChannels) => {
        const {id} = teamFromPath(chat, c);
        return c.json(find(c, id).filter(matchesTerm(textField(await readRecord(c), 'term'))));
    };
    api.post('/teams/:team_id/channels/search', c => search(c, getActiveChannels));
    api.post('/teams/:team_id/channels/search_archived', c => search(c, getArchivedChannels));

    // The limit comes after the filter, so it counts matches and not the channels searched.
    const autocomplete = (c: Ctx, found: ChannelRecord[]) =>
        c.json(found.filter(matchesTerm(c.req.query('name') ?? '')).slice(0, 25));
    api.get('/teams/:team_id/channels/autocomplete', c =>
        autocomplete(c, getActiveChannels(c, teamFromPath(chat, c).id)),
    );
    // Team channels come before direct and group channels and share the limit with them: with 20
    // matches in the team and 10 outside it, only 5 of the latter are returned.
    api.get('/teams/:team_id/channels/search_autocomplete', c =>
        autocomplete(c, [...getActiveChannels(c, teamFromPath(chat, c).id), ...getActiveChannels(c, '')]),
    );

    /**
     * Finds a channel by name. Unlike the lists, this gives administrators also private channels without membership.
     */
    const sendChannelByName = (c: Ctx, team: TeamRow) => {
        // Channels with an empty team id are found through any team. A channel that the user may
        // not read gives the same error as a missing one, so the answer doesn't reveal that it
        // exists.
        const channel = [...db.channels.values()]
            .filter(({name, team_id}) => name === c.req.param('name') && [team.id, ''].includes(team_id))
            .filter(({delete_at}) => !delete_at || hasQueryFlag(c, 'include_deleted'))
            .find(found => canRead(chat, c.get('user'), found));
        if (!channel) {
            throw notFound('channel');
        }
        return c.json(channel);
    };
    api.get('/teams/:team_id/channels/name/:name', c => sendChannelByName(c, teamFromPath(chat, c)));
    api.get('/teams/name/:team_name/channels/name/:name', c =>
        sendChannelByName(c, assertVisible(chat, c.get('user'), findTeamByName(chat, c.req.param('team_name')))),
    );

    // Pairs each channel with the membership of the user in the path, who need not be the one
    // signed in. Channels outside all teams are included for every team.
    const getMemberships = (c: Ctx) => {
        const {id: userId} = editableUserFromPath(chat, c);
        const {id: teamId} = teamFromPath(chat, c);
        return [...db.channels.values()].flatMap(channel => {
            const member = db.channelMembers.get(channel.id)?.get(userId);
            return member && (channel.team_id === teamId || channel.team_id === '') ? [{channel, member}] : [];
        });
    };

    api.get('/users/:user_id/teams/:team_id/channels', c => {
        // Without the flag, no time of archiving reaches `Infinity`, so archived channels drop
        // out. With it, a missing or unreadable time becomes 0 and keeps them all. For 500, a
        // channel archived at 400 is dropped and one archived at 500 stays.
        const archivedSince = hasQueryFlag(c, 'include_deleted')
            ? Number(c.req.query('last_delete_at')) || 0
            : Infinity;
        const own = getMemberships(c).map(({channel}) => channel);
        return c.json(own.filter(({delete_at}) => !delete_at || delete_at >= archivedSince));
    });

    // Memberships in archived channels are included here, whatever the flag says.
    api.get('/users/:user_id/teams/:team_id/channels/members', c =>
        c.json(getMemberships(c).map(({member}) => member)),
    );
};
