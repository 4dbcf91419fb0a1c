import {dialogShape} from '@/client/form_shapes';
import {
    channelMemberShape,
    channelShape,
    channelUnreadShape,
    emojiShape,
    groupShape,
    postShape,
    preferenceShape,
    reactionShape,
    roleShape,
    teamMemberShape,
    teamShape,
    threadShape,
    userShape,
} from '@/client/response_shapes';
import type {Broadcast, ServerMessage} from '@/client/server_message';
import {id, list, number, record, type Shape} from '@/client/shape';
import type {ChannelMemberRecord, ChannelRecord, ChannelUnreadRecord} from '@/model/channels/types';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {GroupRecord} from '@/model/groups';
import type {InteractiveDialogRecord} from '@/model/integrations';
import type {PostRecord, ReactionRecord} from '@/model/posts/types';
import type {RoleRecord} from '@/model/roles/roles';
import type {ClientConfig} from '@/model/server';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import type {UserThreadRecord} from '@/model/threads';
import type {UserRecord, UserStatusRecord} from '@/model/users/types';
import type {Action} from '@/store/actions';
import type {Thunk} from '@/store/store';
import {mapValues} from '@/utils/records';

export interface NewPostData {
    post: PostRecord;
    channel_type?: string;
    channel_name?: string;
    team_id?: string;
    /** The ids of the mentioned users as a JSON list. */
    mentions?: string;
}

interface ThreadReadData {
    /** Missing if the user marked all threads of the team as read. */
    thread_id?: string;
    channel_id?: string;
    timestamp: number;
    unread_mentions: number;
    unread_replies: number;
}

/** The events that the app handles, each with its data. */
interface EventData {
    hello: {server_version?: string};
    typing: {user_id: string; parent_id?: string};

    posted: NewPostData;
    ephemeral_message: NewPostData;
    post_edited: {post: PostRecord};
    post_deleted: {post: PostRecord};
    post_unread: Omit<ChannelUnreadRecord, 'team_id' | 'channel_id'>;
    reaction_added: {reaction: ReactionRecord};
    reaction_removed: {reaction: ReactionRecord};
    emoji_added: {emoji: CustomEmojiRecord};

    thread_updated: {thread: UserThreadRecord};
    thread_read_changed: ThreadReadData;
    thread_follow_changed: {thread_id: string; state: boolean};

    channel_created: {channel_id: string; team_id: string};
    channel_deleted: {channel_id: string; delete_at: number};
    channel_restored: {channel_id: string; team_id: string};
    channel_updated: {channel?: ChannelRecord};
    channel_converted: {channel_id: string};
    channel_viewed: {channel_id: string};
    channel_member_updated: {channelMember: ChannelMemberRecord};
    channel_scheme_updated: object;
    direct_added: object;

    added_to_team: {user_id: string; team_id: string};
    leave_team: {user_id: string; team_id: string};
    update_team: {team: TeamRecord};
    memberrole_updated: {member: TeamMemberRecord};

    user_added: {user_id: string; team_id: string};
    /** The channel's members get `user_id`, the removed user gets the other fields. A user who leaves is the remover. */
    user_removed: {user_id?: string; channel_id?: string; remover_id?: string};
    user_updated: {user: UserRecord};
    user_role_updated: {roles: string};
    status_change: UserStatusRecord;
    role_added: {role: RoleRecord};
    role_removed: {role: RoleRecord};
    role_updated: {role: RoleRecord};

    preference_changed: {preference: PreferenceRecord};
    preferences_changed: {preferences: PreferenceRecord[]};
    preferences_deleted: {preferences: PreferenceRecord[]};
    sidebar_category_created: object;
    sidebar_category_updated: object;
    sidebar_category_deleted: object;
    sidebar_category_order_updated: {order: string[]};

    config_changed: {config: ClientConfig};
    open_dialog: {dialog?: InteractiveDialogRecord};
    received_group: {group: GroupRecord};
    'custom_com.halvane.apps_refresh_bindings': object;
}

export type EventName = keyof EventData;

export interface EventOf<Name extends EventName> {
    data: EventData[Name];
    broadcast: Broadcast;
}

/** The result of an event handler: plain actions are dispatched as one batch, then the thunks one by one. */
export type EventActions = Array<Action | Thunk<unknown>>;

export type EventHandler<Name extends EventName> = (
    event: EventOf<Name>,
) => EventActions | Thunk<EventActions | Promise<EventActions>>;

/** The names of all fields that are records or lists. */
type RecordField<Data = EventData[EventName]> = Data extends unknown
    ? {[Name in keyof Data]-?: NonNullable<Data[Name]> extends object ? Name : never}[keyof Data]
    : never;

/** The shapes of the records and lists in the events' data, by field name. */
const parsers: Record<RecordField, Shape<unknown>> = {
    post: postShape,
    reaction: reactionShape,
    emoji: emojiShape,
    thread: threadShape,
    channel: channelShape,
    channelMember: channelMemberShape,
    team: teamShape,
    member: teamMemberShape,
    user: userShape,
    role: roleShape,
    preference: preferenceShape,
    preferences: list(preferenceShape),
    order: list(id),
    config: record(),
    dialog: dialogShape,
    group: groupShape,
};

const isRecordField = (name: string): name is RecordField => Object.hasOwn(parsers, name);

/** Most records are sent as JSON text. */
const parseField = (value: unknown, name: string): unknown =>
    isRecordField(name) ? parsers[name](typeof value === 'string' ? JSON.parse(value) : value) : value;

/** The events that consist of counts. Some servers leave out those that are 0. */
const countShapes = new Map<string, Shape<object>>([
    ['post_unread', channelUnreadShape],
    ['thread_read_changed', record<ThreadReadData>({unread_mentions: number, unread_replies: number})],
]);

/** Parses the records in an event's data. Throws if one is invalid. */
export function parseEvent({event = '', data = {}, broadcast = {}}: ServerMessage): EventOf<never> {
    const parsed = mapValues(data, parseField);
    return {data: (countShapes.get(event)?.(parsed) ?? parsed) as never, broadcast};
}
