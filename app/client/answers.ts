/*
 * Declares which fields the server's responses are expected to have, and of what kind. The type
 * parameter of `record` names the whole model type, while its argument describes only some of the
 * fields. Small shapes are parts of larger ones: files, emojis and reactions belong to a post's
 * metadata, and posts to lists and threads. A shape must be declared above those that use it,
 * because these constants are evaluated in order when the module loads.
 */
import type {
    ChannelCategoryRecord,
    ChannelMemberRecord,
    ChannelRecord,
    OrderedChannelCategories,
} from '@/model/channels/types';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {GroupRecord} from '@/model/groups';
import type {CommandRecord} from '@/model/integrations';
import type {
    PostEmbedRecord,
    PostListResponse,
    PostMetadata,
    PostRecord,
    PostSearchResponse,
    ReactionRecord,
} from '@/model/posts/types';
import type {RoleRecord} from '@/model/roles/roles';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {TeamMemberRecord, TeamRecord, TeamUnreadRecord} from '@/model/teams/types';
import type {UserThreadList, UserThreadRecord} from '@/model/threads';
import type {SessionRecord, UserNotifyProps, UserRecord, UserStatusRecord} from '@/model/users/types';
import {id, label, list, number, optional, record, table, text} from './shape';

/* The expected shapes of the server's responses. See shape.ts. */

export {id, list, record, table};

/** The response of operations that return no data. */
export interface Acknowledgement {
    status: string;
}

export const done = record<Acknowledgement>();

/**
 * Both levels of the notification settings are optional: `notify_props` may be missing, and so may
 * `mention_keys` inside it.
 */
export const user = record<UserRecord>({
    id,
    roles: text,
    username: label,
    notify_props: optional(record<UserNotifyProps>({mention_keys: optional(text)})),
});
/**
 * Only the id is described. The other fields of `SessionRecord` are known to the compiler alone,
 * so code that reads them relies on the type.
 */
export const session = record<SessionRecord>({id});
export const status = record<UserStatusRecord>({user_id: id});
export const preference = record<PreferenceRecord>({category: text, name: text, value: text});
export const role = record<RoleRecord>({name: id, permissions: list(text)});

export const team = record<TeamRecord>({id, name: label, display_name: label});
export const teamMember = record<TeamMemberRecord>({team_id: id, user_id: id, roles: text});
export const teamUnread = record<TeamUnreadRecord>({team_id: id});
export const group = record<GroupRecord>({id, name: label, display_name: label});

export const channel = record<ChannelRecord>({id, name: text, display_name: label});
export const channelMember = record<ChannelMemberRecord>({channel_id: id, user_id: id, roles: text});
export const category = record<ChannelCategoryRecord>({id, channel_ids: list(id)});
/**
 * The records and their order are separate fields, with `order` holding only ids.
 */
export const categories = record<OrderedChannelCategories>({categories: list(category), order: list(id)});

export const file = record<FileInfoRecord>({id});
export const emoji = record<CustomEmojiRecord>({id, name: id});
export const reaction = record<ReactionRecord>({user_id: id, post_id: id, emoji_name: id});
/**
 * The metadata is optional at two levels: a post may have none, and metadata with only `files`,
 * for example, fits as well.
 */
export const post = record<PostRecord>({
    id,
    channel_id: id,
    root_id: text,
    user_id: text,
    pending_post_id: optional(text),
    type: text,
    message: text,
    create_at: number,
    update_at: number,
    delete_at: number,
    metadata: optional(
        record<PostMetadata>({
            embeds: optional(list(record<PostEmbedRecord>({type: text}))),
            emojis: optional(list(emoji)),
            files: optional(list(file)),
            reactions: optional(list(reaction)),
        }),
    ),
});
/**
 * Posts are looked up by key in a table, so their sequence has to come from `order`.
 */
export const posts = record<PostListResponse>({order: list(id), posts: table(post)});
/**
 * Describes the same fields as `posts`, but is typed as a search response, so callers can reach
 * what only that type has.
 */
export const foundPosts = record<PostSearchResponse>({order: list(id), posts: table(post)});
/**
 * The post is a required part with its full shape, so a change to `post` also affects threads.
 */
export const thread = record<UserThreadRecord>({id, post});
export const threads = record<UserThreadList>({threads: list(thread)});

export const command = record<CommandRecord>({trigger: id});
