import type {ChannelRecord, ChannelType} from '@/model/channels/types';
import {General} from '@/model/general';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {ApiError, invalidParam} from '../../errors';
import {assertLength} from '../../limits';
import {removeFromCall} from '../calls';
import {addMember} from './channel_members';
import {
    archivedMessage,
    type ChannelText,
    convertedMessage,
    joinedMessage,
    postSystemMessage,
    textChangedMessage,
    unarchivedMessage,
} from './system_messages';

/** Public and private channels. */
export type TeamChannelType = Extract<ChannelType, 'O' | 'P'>;

export interface NewChannel {
    team_id: string;
    type: TeamChannelType;
    name: string;
    display_name: string;
    header?: string;
    purpose?: string;
}

export type ChannelPatch = Partial<Pick<ChannelRecord, ChannelText | 'name'>>;

function assertValidTexts({db}: Chat, teamId: string, id: string, patch: ChannelPatch): void {
    for (const field of ['name', 'display_name', 'header', 'purpose'] as const) {
        assertLength(field, patch[field] ?? '');
    }
    const {name} = patch;
    if (name !== undefined && !/^[a-z0-9][a-z0-9_-]*$/.test(name)) {
        throw new ApiError(400, 'model.channel.is_valid.1_or_more.app_error', 'Name must be lowercase alphanumeric.');
    }
    if ([...db.channels.values()].some(other => other.team_id === teamId && other.name === name && other.id !== id)) {
        throw new ApiError(
            400,
            'store.sql_channel.save_channel.exists.app_error',
            'A channel with that name already exists on the same team.',
        );
    }
}

/** Stores a new channel without members, and sends no event. */
export function storeChannel(
    chat: Chat,
    creator: UserRow,
    draft: Pick<ChannelRecord, 'type' | 'name'> & Partial<ChannelRecord>,
): ChannelRecord {
    const now = chat.now();
    const channel: ChannelRecord = {
        id: chat.newId(),
        team_id: '',
        display_name: '',
        header: '',
        purpose: '',
        creator_id: creator.id,
        create_at: now,
        update_at: now,
        delete_at: 0,
        extra_update_at: now,
        last_post_at: 0,
        total_msg_count: 0,
        total_msg_count_root: 0,
        scheme_id: null,
        group_constrained: null,
        shared: null,
        ...draft,
    };
    chat.db.channels.set(channel.id, channel);
    return channel;
}

/**
 * Creates a public or private channel, with its creator as administrator. Throws if a text is invalid or the name is
 * taken.
 */
export function createChannel(chat: Chat, user: UserRow, draft: NewChannel): ChannelRecord {
    if (draft.display_name === '') {
        throw invalidParam('display_name');
    }
    assertValidTexts(chat, draft.team_id, '', draft);
    const channel = storeChannel(chat, user, draft);
    addMember(chat, user, channel, true);
    postSystemMessage(chat, user, channel, joinedMessage(user, channel));
    const where = {channel_id: channel.id, team_id: channel.team_id};
    chat.hub.publish('channel_created', where, {channel_id: channel.id});
    return channel;
}

function publishChannel(chat: Chat, channel: ChannelRecord): void {
    chat.hub.publish('channel_updated', {channel: JSON.stringify(channel)}, {channel_id: channel.id});
}

/** Events about a public channel go to the whole team, those about a private channel to its members. */
const getRecipients = ({id, team_id, type}: ChannelRecord) =>
    type === General.OPEN_CHANNEL ? {team_id} : {team_id, channel_id: id};

export function assertNotArchived({delete_at}: ChannelRecord): void {
    if (delete_at) {
        throw new ApiError(
            400,
            'store.sql_channel.update.archived_channel.app_error',
            'You can not modify an archived channel.',
        );
    }
}

function assertNotDefault({name}: ChannelRecord, id: string): void {
    if (name === General.DEFAULT_CHANNEL) {
        throw new ApiError(400, id, 'This is not possible in the default channel.');
    }
}

/**
 * Changes a channel's name and texts, with a system message for each changed text. Throws if a text is invalid, the
 * name is taken or the channel is archived. The default channel must keep its name.
 */
export function updateChannel(chat: Chat, actor: UserRow, channel: ChannelRecord, patch: ChannelPatch): void {
    assertNotArchived(channel);
    assertValidTexts(chat, channel.team_id, channel.id, patch);
    if (patch.name !== undefined && patch.name !== channel.name) {
        assertNotDefault(channel, 'api.channel.update_channel.tried.app_error');
    }
    const before = {...channel};
    Object.assign(channel, patch, {update_at: chat.now()});
    for (const field of ['display_name', 'header', 'purpose'] as const) {
        if (channel[field] !== before[field]) {
            postSystemMessage(chat, actor, channel, textChangedMessage(actor, field, before[field], channel[field]));
        }
    }
    publishChannel(chat, channel);
}

/**
 * Makes a channel public or private, with a system message. Throws for the default channel and for archived channels.
 */
export function setChannelType(chat: Chat, actor: UserRow, channel: ChannelRecord, type: TeamChannelType): void {
    assertNotArchived(channel);
    assertNotDefault(channel, 'api.channel.update_channel_privacy.default_channel_error');
    if (channel.type === type) {
        return;
    }
    Object.assign(channel, {type, update_at: chat.now()});
    postSystemMessage(chat, actor, channel, convertedMessage(actor, type === General.PRIVATE_CHANNEL));
    if (type === General.PRIVATE_CHANNEL) {
        chat.hub.publish('channel_converted', {channel_id: channel.id}, {team_id: channel.team_id});
    }
    publishChannel(chat, channel);
}

/**
 * Archives a channel, with a system message, and ends its call. Throws for the default channel and for archived
 * channels.
 */
export function archiveChannel(chat: Chat, actor: UserRow, channel: ChannelRecord): void {
    if (channel.delete_at) {
        throw new ApiError(
            400,
            'api.channel.delete_channel.deleted.app_error',
            'The channel has been archived or deleted.',
        );
    }
    assertNotDefault(channel, 'api.channel.delete_channel.cannot.app_error');
    removeFromCall(chat, channel.id);
    postSystemMessage(chat, actor, channel, archivedMessage(actor));
    const now = chat.now();
    Object.assign(channel, {delete_at: now, update_at: now});
    chat.hub.publish('channel_deleted', {channel_id: channel.id, delete_at: now}, getRecipients(channel));
}

/** Makes an archived channel usable again, with a system message. Throws for other channels. */
export function restoreChannel(chat: Chat, actor: UserRow, channel: ChannelRecord): void {
    if (!channel.delete_at) {
        throw new ApiError(
            400,
            'api.channel.unarchive_channel.unarchive.app_error',
            'Unable to unarchive channel. The channel is not archived.',
        );
    }
    Object.assign(channel, {delete_at: 0, update_at: chat.now()});
    postSystemMessage(chat, actor, channel, unarchivedMessage(actor));
    const where = {channel_id: channel.id, team_id: channel.team_id};
    chat.hub.publish('channel_restored', where, getRecipients(channel));
}
