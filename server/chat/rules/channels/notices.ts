/*
 * Words the posts that tell of changes to a channel and its members, and posts them. The builders
 * only return a Notice and leave the chat as it is; postNotice passes one to createPost in the
 * name of the actor. The type and the props carry the facts of a change apart from its text, so
 * they have to agree with the message.
 */
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {createPost} from '../posts/posts';

const {POST_TYPES} = Posts;

/** A line of the system's own in a channel, on behalf of whoever caused it. */
export interface Notice {
    type: string;
    message: string;
    props?: Record<string, string>;
}

/**
 * Roles are names separated by spaces. Splitting them matches whole names only, not a part of a
 * longer one.
 */
export const isGuest = ({roles}: UserRow): boolean => roles.split(' ').includes(General.SYSTEM_GUEST_ROLE);

const isDefault = ({name}: ChannelRecord): boolean => name === General.DEFAULT_CHANNEL;

/**
 * Guests are checked first, so a guest in the default channel gets the guest message and not the
 * one about the team.
 */
export function joined(user: UserRow, channel: ChannelRecord): Notice {
    if (isGuest(user)) {
        return {type: POST_TYPES.GUEST_JOIN_CHANNEL, message: `${user.username} joined the channel as a guest.`};
    }
    return isDefault(channel)
        ? {type: POST_TYPES.JOIN_TEAM, message: `${user.username} joined the team.`}
        : {type: POST_TYPES.JOIN_CHANNEL, message: `${user.username} joined the channel.`};
}

export const added = (user: UserRow, by: UserRow): Notice => ({
    type: isGuest(user) ? POST_TYPES.ADD_GUEST_TO_CHANNEL : POST_TYPES.ADD_TO_CHANNEL,
    message: `${user.username} added to the channel by ${by.username}.`,
    props: {addedUserId: user.id, addedUsername: user.username},
});

/**
 * Unlike joined, this makes no difference for guests: whoever leaves the default channel is said
 * to leave the team.
 */
export const left = (user: UserRow, channel: ChannelRecord): Notice =>
    isDefault(channel)
        ? {type: POST_TYPES.LEAVE_TEAM, message: `${user.username} left the team.`}
        : {type: POST_TYPES.LEAVE_CHANNEL, message: `${user.username} left the channel.`};

export const removed = (user: UserRow): Notice => ({
    type: POST_TYPES.REMOVE_FROM_CHANNEL,
    message: `${user.username} was removed from the channel.`,
    props: {removedUserId: user.id, removedUsername: user.username},
});

export const archived = (by: UserRow): Notice => ({
    type: POST_TYPES.CHANNEL_DELETED,
    message: `${by.username} archived the channel.`,
});

export const restored = (by: UserRow): Notice => ({
    type: POST_TYPES.CHANNEL_UNARCHIVED,
    message: `${by.username} unarchived the channel.`,
});

/**
 * The flag is the state after the change: true gives "made this a private channel".
 */
export const converted = (by: UserRow, isPrivate: boolean): Notice => ({
    type: POST_TYPES.CONVERT_CHANNEL,
    message: `${by.username} made this a ${isPrivate ? 'private' : 'public'} channel.`,
});

/** What people see of a channel, with the names that the app knows a change of it by. */
const DESCRIBED = {
    display_name: {type: POST_TYPES.DISPLAYNAME_CHANGE, prop: 'displayname', words: 'channel display name'},
    header: {type: POST_TYPES.HEADER_CHANGE, prop: 'header', words: 'channel header'},
    purpose: {type: POST_TYPES.PURPOSE_CHANGE, prop: 'purpose', words: 'channel purpose'},
} as const;

export type Described = keyof typeof DESCRIBED;

/**
 * Builds the names of the props from the table: a display_name changed from A to B gives
 * old_displayname A and new_displayname B, without the field's own underscore.
 */
export function described(by: UserRow, field: Described, before: string, after: string): Notice {
    const {type, prop, words} = DESCRIBED[field];
    return {
        type,
        message: `${by.username} updated the ${words} from: ${before} to: ${after}`,
        props: {[`old_${prop}`]: before, [`new_${prop}`]: after},
    };
}

export function postNotice(
    chat: Chat,
    actor: UserRow,
    channel: ChannelRecord,
    {type, message, props}: Notice,
    rootId?: string,
): void {
    // The notice's own props are spread last, so they would win over userId and username if they
    // used the same names. A notice without props adds nothing here.
    createPost(chat, actor, {
        channel_id: channel.id,
        root_id: rootId,
        type,
        message,
        props: {userId: actor.id, username: actor.username, ...props},
    });
}
