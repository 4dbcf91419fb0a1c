/*
 * Serves the membership side of channels over HTTP. The handlers resolve the channel, the user and
 * the body into records, check who may do what, and then leave the change itself to the rule
 * functions. The routes share no state except the member maps in the database, which are keyed by
 * channel id and then by user id. The order of checks matters in the handlers that change data,
 * because each check throws and so has to come before the call that changes something.
 */
import type {ChannelNotifyProps, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {ApiError, forbidden, notFound} from '../../errors';
import {paginate, type Routes, readRecord, readTexts, sendOk, textField, userIdFromPath} from '../../http';
import {assertCanManage, getMember} from '../../rules/channels/channel_access';
import {joinChannel, leaveChannel} from '../../rules/channels/channel_members';
import {assertNotArchived} from '../../rules/channels/channels';
import {setNotifyProps} from '../../rules/channels/notify_props';
import {viewChannel} from '../../rules/channels/reading';
import {assertPermission, isGuest} from '../../rules/permissions';
import {getUser} from '../../rules/users/users';
import {editableUserFromPath} from '../users/users';
import {channelFromPath} from './channels';

/**
 * The keys that a client may change through the notify_props route. Anything else in the body is
 * ignored, so a new setting has to be added here before clients can store it.
 */
const NOTIFY_PROPS: ReadonlyArray<keyof ChannelNotifyProps> = [
    'desktop',
    'push',
    'email',
    'mark_unread',
    'ignore_channel_mentions',
    'desktop_threads',
    'push_threads',
];

/** Listing, adding and removing members of channels, marking channels as read, and a member's notification settings. */
export const channelMembers: Routes = (api, chat) => {
    const {db} = chat;
    // Copies the members into a new array, so that callers can filter and page without touching
    // the map. A channel without an entry gives an empty array.
    const getMembers = ({id}: ChannelRecord) => [...(db.channelMembers.get(id)?.values() ?? [])];

    api.post('/channels/members/:user_id/view', async c => {
        const user = editableUserFromPath(chat, c);
        const body = await readRecord(c);
        const viewed = textField(body, 'channel_id');
        const left = textField(body, 'prev_channel_id');
        // Runs before the loop, so that a failed lookup stops the request while the previous
        // channel is still unviewed too.
        if (viewed) {
            getMember(chat, viewed, user.id);
        }
        // The channel that was left comes first, then the opened one. An id without a channel, or
        // a channel that the user isn't in, is skipped without an error.
        for (const id of [left, viewed]) {
            const channel = db.channels.get(id);
            if (channel && db.channelMembers.get(id)?.has(user.id)) {
                viewChannel(chat, user, channel);
            }
        }
        return sendOk(c);
    });

    api.get('/channels/:channel_id/members', c => c.json(paginate(c, getMembers(channelFromPath(chat, c)))));

    api.post('/channels/:channel_id/members/ids', async c => {
        // The answer follows the order of the channel's members, not that of the ids. Repeated ids
        // don't repeat a member, and ids of people outside the channel are dropped.
        const ids = new Set(await readTexts(c));
        return c.json(getMembers(channelFromPath(chat, c)).filter(({user_id}) => ids.has(user_id)));
    });

    api.get('/channels/:channel_id/members/:user_id', c =>
        c.json(getMember(chat, channelFromPath(chat, c).id, userIdFromPath(c))),
    );

    api.post('/channels/:channel_id/members', async c => {
        const actor = c.get('user');
        const channel = channelFromPath(chat, c);
        const body = await readRecord(c);
        const user = getUser(chat, textField(body, 'user_id'));
        assertNotArchived(channel);
        // Users may add themselves to a channel of type O with just the permission to join. Adding
        // somebody else, or entering another type of channel, takes the right to manage members.
        // The users are compared as objects, so both have to be the same stored record.
        if (user !== actor || channel.type !== 'O') {
            assertCanManage(chat, actor, channel, 'members');
        } else {
            assertPermission(chat, actor, 'join_public_channels', {channelId: channel.id});
        }
        // Adding to a channel doesn't add to its team: the user has to be a team member already.
        if (!db.teamMembers.get(channel.team_id)?.has(user.id)) {
            throw notFound('team_member');
        }
        if (user.remote_id && !channel.shared) {
            throw new ApiError(
                403,
                'api.channel.add_members.remote_user.app_error',
                `${user.username} belongs to another organisation and can only be in shared channels.`,
            );
        }
        // Tells joinChannel who added the user. It stays undefined when users join by themselves.
        const by = user === actor ? undefined : actor;
        return c.json(joinChannel(chat, user, channel, {by, rootId: textField(body, 'post_root_id')}), 201);
    });

    api.delete('/channels/:channel_id/members/:user_id', c => {
        const actor = c.get('user');
        const channel = channelFromPath(chat, c);
        const user = getUser(chat, userIdFromPath(c));
        // Nobody can be removed from a channel without a team, not even by leaving it, since this
        // comes before the actor is looked at.
        if (channel.team_id === '') {
            throw forbidden();
        }
        // Guests are exempt, so they can be taken out of the default channel while regular users
        // have to stay in it.
        if (channel.name === General.DEFAULT_CHANNEL && !isGuest(user)) {
            throw new ApiError(
                400,
                'api.channel.remove.default.app_error',
                'Unable to remove user from the default channel.',
            );
        }
        // Users who leave by themselves need no right to manage members.
        if (user !== actor) {
            assertCanManage(chat, actor, channel, 'members');
        }
        leaveChannel(chat, user, channel, actor);
        return sendOk(c);
    });

    api.put('/channels/:channel_id/members/:user_id/notify_props', async c => {
        const member = getMember(chat, channelFromPath(chat, c).id, editableUserFromPath(chat, c).id);
        const body = await readRecord(c);
        // Keeps absent settings out of the patch instead of passing them on as blank texts. A body
        // with "desktop" and an unknown key "color", for example, gives a patch with "desktop"
        // alone.
        const sent = NOTIFY_PROPS.filter(name => body[name] !== undefined);
        setNotifyProps(chat, member, Object.fromEntries(sent.map(name => [name, textField(body, name)])));
        return sendOk(c);
    });
};
