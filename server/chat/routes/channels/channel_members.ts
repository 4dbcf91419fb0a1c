import type {ChannelNotifyProps, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {ApiError, forbidden, notFound} from '../../errors';
import {done, paged, type Routes, readRecord, readTexts, text, userIdOf} from '../../http';
import {demandManaging, getMember} from '../../rules/channels/channel_access';
import {joinChannel, leaveChannel, setNotifyProps} from '../../rules/channels/channel_members';
import {refuseArchived} from '../../rules/channels/channels';
import {isGuest} from '../../rules/channels/notices';
import {viewChannel} from '../../rules/channels/reading';
import {demand} from '../../rules/users/permissions';
import {getUser} from '../../rules/users/users';
import {editableUser} from '../users/users';
import {channelOf} from './channels';

const NOTIFY_PROPS: ReadonlyArray<keyof ChannelNotifyProps> = [
    'desktop',
    'push',
    'email',
    'mark_unread',
    'ignore_channel_mentions',
    'desktop_threads',
    'push_threads',
];

export const channelMembers: Routes = (api, chat) => {
    const {db} = chat;
    const membersOf = ({id}: ChannelRecord) => [...(db.channelMembers.get(id)?.values() ?? [])];

    api.post('/channels/members/:user_id/view', async c => {
        const user = editableUser(chat, c);
        const body = await readRecord(c);
        const viewed = text(body, 'channel_id');
        const left = text(body, 'prev_channel_id');
        if (viewed) {
            getMember(chat, viewed, user.id);
        }
        for (const id of [left, viewed]) {
            const channel = db.channels.get(id);
            if (channel && db.channelMembers.get(id)?.has(user.id)) {
                viewChannel(chat, user, channel);
            }
        }
        return done(c);
    });

    api.get('/channels/:channel_id/members', c => c.json(paged(c, membersOf(channelOf(chat, c)))));

    api.post('/channels/:channel_id/members/ids', async c => {
        const ids = await readTexts(c);
        return c.json(membersOf(channelOf(chat, c)).filter(({user_id}) => ids.includes(user_id)));
    });

    api.get('/channels/:channel_id/members/:user_id', c => c.json(getMember(chat, channelOf(chat, c).id, userIdOf(c))));

    api.post('/channels/:channel_id/members', async c => {
        const actor = c.get('user');
        const channel = channelOf(chat, c);
        const body = await readRecord(c);
        const user = getUser(chat, text(body, 'user_id'));
        refuseArchived(channel);
        if (user !== actor || channel.type !== 'O') {
            demandManaging(chat, actor, channel, 'members');
        } else {
            demand(chat, actor, 'join_public_channels', {channelId: channel.id});
        }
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
        const by = user === actor ? undefined : actor;
        return c.json(joinChannel(chat, user, channel, {by, rootId: text(body, 'post_root_id')}), 201);
    });

    api.delete('/channels/:channel_id/members/:user_id', c => {
        const actor = c.get('user');
        const channel = channelOf(chat, c);
        const user = getUser(chat, userIdOf(c));
        if (channel.team_id === '') {
            throw forbidden();
        }
        if (channel.name === General.DEFAULT_CHANNEL && !isGuest(user)) {
            throw new ApiError(
                400,
                'api.channel.remove.default.app_error',
                'Unable to remove user from the default channel.',
            );
        }
        if (user !== actor) {
            demandManaging(chat, actor, channel, 'members');
        }
        leaveChannel(chat, user, channel, actor);
        return done(c);
    });

    api.put('/channels/:channel_id/members/:user_id/notify_props', async c => {
        const member = getMember(chat, channelOf(chat, c).id, editableUser(chat, c).id);
        const body = await readRecord(c);
        const sent = NOTIFY_PROPS.filter(name => body[name] !== undefined);
        setNotifyProps(chat, member, Object.fromEntries(sent.map(name => [name, text(body, name)])));
        return done(c);
    });
};
