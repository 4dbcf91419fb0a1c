import type {ChannelRecord} from '@/model/channels/types';
import type {TeamRow} from '../../db';
import {notFound} from '../../errors';
import {type Ctx, flag, paged, type Routes, readRecord, text} from '../../http';
import {canRead} from '../../rules/channels/channel_access';
import {isDefaultChannel} from '../../rules/channels/team_channels';
import {findTeam, visibleTeam} from '../../rules/teams';
import {teamOf} from '../teams';
import {editableUser} from '../users/users';

const byName = (a: ChannelRecord, b: ChannelRecord) => a.display_name.localeCompare(b.display_name);

const matches =
    (term: string) =>
    ({name, display_name}: ChannelRecord): boolean =>
        [name, display_name].some(text => text.toLowerCase().includes(term.trim().toLowerCase()));

export const channelLists: Routes = (api, chat) => {
    const {db} = chat;

    /** The user's own channels of the team and its public ones; without a team, the user's conversations. */
    const visible = (c: Ctx, teamId: string) => {
        const user = c.get('user');
        return [...db.channels.values()]
            .filter(channel => channel.team_id === teamId)
            .filter(
                channel =>
                    db.channelMembers.get(channel.id)?.has(user.id) ||
                    (channel.type === 'O' && canRead(chat, user, channel)),
            )
            .sort(byName);
    };
    const live = (c: Ctx, teamId: string) => visible(c, teamId).filter(({delete_at}) => !delete_at);
    const archived = (c: Ctx, teamId: string) => visible(c, teamId).filter(({delete_at}) => delete_at);

    api.get('/channels', c => {
        const withoutGroup = c.req.query('not_associated_to_group');
        const found = [...db.teams.keys()]
            .flatMap(teamId => live(c, teamId))
            .filter(({id}) => !db.groupChannels.some(link => link.channel_id === id && link.group_id === withoutGroup))
            .filter(channel => !(flag(c, 'exclude_default_channels') && isDefaultChannel(channel)));
        const page = paged(c, found);
        return c.json(flag(c, 'include_total_count') ? {channels: page, total_count: found.length} : page);
    });

    api.get('/teams/:team_id/channels', c =>
        c.json(
            paged(
                c,
                live(c, teamOf(chat, c).id).filter(({type}) => type === 'O'),
            ),
        ),
    );
    api.get('/teams/:team_id/channels/deleted', c => c.json(paged(c, archived(c, teamOf(chat, c).id))));

    const search = async (c: Ctx, find: typeof live) => {
        const {id} = teamOf(chat, c);
        return c.json(find(c, id).filter(matches(text(await readRecord(c), 'term'))));
    };
    api.post('/teams/:team_id/channels/search', c => search(c, live));
    api.post('/teams/:team_id/channels/search_archived', c => search(c, archived));

    const autocomplete = (c: Ctx, found: ChannelRecord[]) =>
        c.json(found.filter(matches(c.req.query('name') ?? '')).slice(0, 25));
    api.get('/teams/:team_id/channels/autocomplete', c => autocomplete(c, live(c, teamOf(chat, c).id)));
    api.get('/teams/:team_id/channels/search_autocomplete', c =>
        autocomplete(c, [...live(c, teamOf(chat, c).id), ...live(c, '')]),
    );

    /** Administrators find by name what no list shows them: the private channels that they are not in. */
    const named = (c: Ctx, team: TeamRow) => {
        const channel = [...db.channels.values()]
            .filter(({name, team_id}) => name === c.req.param('name') && [team.id, ''].includes(team_id))
            .filter(({delete_at}) => !delete_at || flag(c, 'include_deleted'))
            .find(found => canRead(chat, c.get('user'), found));
        if (!channel) {
            throw notFound('channel');
        }
        return c.json(channel);
    };
    api.get('/teams/:team_id/channels/name/:name', c => named(c, teamOf(chat, c)));
    api.get('/teams/name/:team_name/channels/name/:name', c =>
        named(c, visibleTeam(chat, c.get('user'), findTeam(chat, c.req.param('team_name')))),
    );

    const membershipsOf = (c: Ctx) => {
        const {id: userId} = editableUser(chat, c);
        const {id: teamId} = teamOf(chat, c);
        return [...db.channels.values()].flatMap(channel => {
            const member = db.channelMembers.get(channel.id)?.get(userId);
            return member && (channel.team_id === teamId || channel.team_id === '') ? [{channel, member}] : [];
        });
    };

    api.get('/users/:user_id/teams/:team_id/channels', c => {
        const archivedSince = flag(c, 'include_deleted') ? Number(c.req.query('last_delete_at')) || 0 : Infinity;
        const own = membershipsOf(c).map(({channel}) => channel);
        return c.json(own.filter(({delete_at}) => !delete_at || delete_at >= archivedSince));
    });

    api.get('/users/:user_id/teams/:team_id/channels/members', c => c.json(membershipsOf(c).map(({member}) => member)));
};
