import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {isGuest} from '../permissions';
import {createPost} from '../posts/posts';

const {POST_TYPES} = Posts;

/** A post about a change of the channel, such as "ada joined the channel." */
export interface SystemMessage {
    type: string;
    message: string;
    props?: Record<string, string>;
}

const isDefaultChannel = ({name}: ChannelRecord): boolean => name === General.DEFAULT_CHANNEL;

/** In the default channel, the message says that the user joined the team, except for guests. */
export function joinedMessage(user: UserRow, channel: ChannelRecord): SystemMessage {
    if (isGuest(user)) {
        return {type: POST_TYPES.GUEST_JOIN_CHANNEL, message: `${user.username} joined the channel as a guest.`};
    }
    return isDefaultChannel(channel)
        ? {type: POST_TYPES.JOIN_TEAM, message: `${user.username} joined the team.`}
        : {type: POST_TYPES.JOIN_CHANNEL, message: `${user.username} joined the channel.`};
}

export const addedMessage = (user: UserRow, by: UserRow): SystemMessage => ({
    type: isGuest(user) ? POST_TYPES.ADD_GUEST_TO_CHANNEL : POST_TYPES.ADD_TO_CHANNEL,
    message: `${user.username} added to the channel by ${by.username}.`,
    props: {addedUserId: user.id, addedUsername: user.username},
});

/** In the default channel, the message says that the user left the team. */
export const leftMessage = (user: UserRow, channel: ChannelRecord): SystemMessage =>
    isDefaultChannel(channel)
        ? {type: POST_TYPES.LEAVE_TEAM, message: `${user.username} left the team.`}
        : {type: POST_TYPES.LEAVE_CHANNEL, message: `${user.username} left the channel.`};

export const removedMessage = (user: UserRow): SystemMessage => ({
    type: POST_TYPES.REMOVE_FROM_CHANNEL,
    message: `${user.username} was removed from the channel.`,
    props: {removedUserId: user.id, removedUsername: user.username},
});

export const archivedMessage = (by: UserRow): SystemMessage => ({
    type: POST_TYPES.CHANNEL_DELETED,
    message: `${by.username} archived the channel.`,
});

export const unarchivedMessage = (by: UserRow): SystemMessage => ({
    type: POST_TYPES.CHANNEL_UNARCHIVED,
    message: `${by.username} unarchived the channel.`,
});

export const convertedMessage = (by: UserRow, isPrivate: boolean): SystemMessage => ({
    type: POST_TYPES.CONVERT_CHANNEL,
    message: `${by.username} made this a ${isPrivate ? 'private' : 'public'} channel.`,
});

/** The channel's texts. Clients recognise a change by the type of the post and the names of its props. */
const CHANNEL_TEXTS = {
    display_name: {type: POST_TYPES.DISPLAYNAME_CHANGE, prop: 'displayname', words: 'channel display name'},
    header: {type: POST_TYPES.HEADER_CHANGE, prop: 'header', words: 'channel header'},
    purpose: {type: POST_TYPES.PURPOSE_CHANGE, prop: 'purpose', words: 'channel purpose'},
} as const;

export type ChannelText = keyof typeof CHANNEL_TEXTS;

export function textChangedMessage(by: UserRow, field: ChannelText, before: string, after: string): SystemMessage {
    const {type, prop, words} = CHANNEL_TEXTS[field];
    return {
        type,
        message: `${by.username} updated the ${words} from: ${before} to: ${after}`,
        props: {[`old_${prop}`]: before, [`new_${prop}`]: after},
    };
}

/** Posts a system message to the channel, or to the thread of `rootId`. `actor` is its author. */
export function postSystemMessage(
    chat: Chat,
    actor: UserRow,
    channel: ChannelRecord,
    {type, message, props}: SystemMessage,
    rootId?: string,
): void {
    createPost(chat, actor, {
        channel_id: channel.id,
        root_id: rootId,
        type,
        message,
        props: {userId: actor.id, username: actor.username, ...props},
    });
}
