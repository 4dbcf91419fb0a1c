/*
 * Translates requests about channels into calls of the channel rules. Handlers for an existing
 * channel start by fetching it through a check that the user may read it, and those that change it
 * then ask for a further permission. Bodies are narrowed to known fields before they reach the
 * rules, so extra fields from a client have no effect. The member routes use the same path lookup,
 * which makes it the common gate for reading a channel.
 */
import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from '../../chat';
import {forbidden, invalidParam} from '../../errors';
import {type Ctx, type Fields, hasQueryFlag, type Routes, readRecord, readTexts, sendOk, textField} from '../../http';
import {assertCanManage, getReadableChannel} from '../../rules/channels/channel_access';
import {countMembersByGroup, getChannelStats, getChannelTimezones} from '../../rules/channels/channel_stats';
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
import {assertPermission} from '../../rules/permissions';
import {getUsersForViewer} from '../../rules/users/find_users';

/** Returns the channel in the path. Throws unless the user may read it. */
export const channelFromPath = (chat: Chat, c: Ctx): ChannelRecord =>
    getReadableChannel(chat, c.get('user'), c.req.param('channel_id') ?? '');

/**
 * Accepts just the two types that a team channel can have and narrows the text to them. The name
 * is a parameter because creation sends "type" and the privacy route sends "privacy", and the
 * error should point at the field that was sent.
 */
function readType(body: Fields, name: string): TeamChannelType {
    const type = textField(body, name);
    if (type !== 'O' && type !== 'P') {
        throw invalidParam(name);
    }
    return type;
}

/**
 * The default list for readPatch. Fields that aren't here can't be changed through the update
 * routes.
 */
const TEXT_FIELDS = ['name', 'display_name', 'header', 'purpose'] as const;

/** Reads the fields that clients can change, and ignores others. Some clients send the whole channel. */
const readPatch = (body: Fields, fields: ReadonlyArray<keyof ChannelPatch> = TEXT_FIELDS): ChannelPatch =>
    Object.fromEntries(fields.filter(name => body[name] !== undefined).map(name => [name, textField(body, name)]));

/** Creating, changing and archiving a channel, and its statistics. */
export const channels: Routes = (api, chat) => {
    api.post('/channels', async c => {
        const body = await readRecord(c);
        const type = readType(body, 'type');
        const team_id = textField(body, 'team_id');
        // Depends on readType having refused other values, so that everything except O is P here.
        const permission = type === 'O' ? 'create_public_channel' : 'create_private_channel';
        assertPermission(chat, c.get('user'), permission, {teamId: team_id});
        // readPatch leaves out fields that the body lacks, but creation needs both names. They are
        // therefore read without that filter and spread after the patch, so that the keys are
        // present in any case.
        const texts = {name: textField(body, 'name'), display_name: textField(body, 'display_name')};
        return c.json(createChannel(chat, c.get('user'), {...readPatch(body), ...texts, type, team_id}), 201);
    });

    api.post('/channels/direct', async c => {
        const ids = await readTexts(c);
        const user = c.get('user');
        assertPermission(chat, user, 'create_direct_channel');
        const [a, b] = getUsersForViewer(chat, user, ids);
        // Destructuring takes just the first two users, so the length check is what refuses a list
        // of three ids. The other two conditions catch ids for which no user came back.
        if (!a || !b || ids.length !== 2) {
            throw invalidParam('user_ids');
        }
        // One of the two has to be the requesting user: nobody can open a conversation between two
        // other people.
        if (a !== user && b !== user) {
            throw forbidden();
        }
        // Passes on the partner. If the requesting user is the second of the two, a differs from
        // the user and is the partner; otherwise it is b.
        return c.json(createDirectChannel(chat, user, a === user ? b : a), 201);
    });

    api.post('/channels/group', async c => {
        const user = c.get('user');
        assertPermission(chat, user, 'create_group_channel');
        // The permission is checked first, so a refused user doesn't get as far as the lookup of
        // the others.
        const others = getUsersForViewer(chat, user, await readTexts(c));
        return c.json(createGroupChannel(chat, user, others), 201);
    });

    api.get('/channels/:channel_id', c => c.json(channelFromPath(chat, c)));

    // The common start of the routes that change a channel. Reading is checked before managing, so
    // someone who can't read the channel gets that error first. The aspect's type is taken from
    // assertCanManage and follows it when that changes.
    const managedChannelFromPath = (c: Ctx, aspect: Parameters<typeof assertCanManage>[3]) => {
        const channel = channelFromPath(chat, c);
        assertCanManage(chat, c.get('user'), channel, aspect);
        return channel;
    };

    const updateFromBody = async (c: Ctx) => {
        const channel = managedChannelFromPath(c, 'properties');
        // A channel without a team accepts a new header only. A name or purpose in the body is
        // ignored there and doesn't cause an error.
        const patch = readPatch(await readRecord(c), channel.team_id ? TEXT_FIELDS : ['header']);
        // The answer sends the record that was fetched above, so it shows the new values only
        // because they are written to that same object.
        updateChannel(chat, c.get('user'), channel, patch);
        return c.json(channel);
    };
    // Both paths apply a partial update: PUT on the channel leaves missing fields as they are,
    // just like the patch route.
    api.put('/channels/:channel_id', updateFromBody);
    api.put('/channels/:channel_id/patch', updateFromBody);

    const changeType = (c: Ctx, type: TeamChannelType) => {
        const channel = managedChannelFromPath(c, 'properties');
        // Comes on top of the right to manage the channel's properties. Making a channel private
        // has its own permission, while opening it to the public takes the right to manage the
        // team.
        const permission = type === 'P' ? 'convert_public_channel_to_private' : 'manage_team';
        assertPermission(chat, c.get('user'), permission, {channelId: channel.id});
        setChannelType(chat, c.get('user'), channel, type);
        return c.json(channel);
    };
    api.post('/channels/:channel_id/convert', c => changeType(c, 'P'));
    api.put('/channels/:channel_id/privacy', async c => changeType(c, readType(await readRecord(c), 'privacy')));

    api.delete('/channels/:channel_id', c => {
        // The argument is evaluated first, so the checks have passed before archiving starts.
        archiveChannel(chat, c.get('user'), managedChannelFromPath(c, 'deletion'));
        return sendOk(c);
    });

    api.post('/channels/:channel_id/restore', c => {
        const channel = channelFromPath(chat, c);
        // Restoring asks for a permission on the team instead of the right to manage this channel,
        // so being able to archive a channel doesn't imply being able to restore it.
        assertPermission(chat, c.get('user'), 'manage_team', {teamId: channel.team_id});
        restoreChannel(chat, c.get('user'), channel);
        return sendOk(c);
    });

    api.get('/channels/:channel_id/stats', c => c.json(getChannelStats(chat, channelFromPath(chat, c))));
    api.get('/channels/:channel_id/timezones', c => c.json(getChannelTimezones(chat, channelFromPath(chat, c))));
    api.get('/channels/:channel_id/member_counts_by_group', c =>
        c.json(countMembersByGroup(chat, channelFromPath(chat, c), hasQueryFlag(c, 'include_timezones'))),
    );
};
