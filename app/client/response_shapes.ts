/*
 * Checks the records that the server sends, for the operations of the client. Basic shapes for
 * ids, labels, texts and numbers are combined into records, and these are nested in lists and
 * tables, so one call checks a whole response. Fields that a record doesn't name are kept but not
 * checked, so their types are only what the model declares. A record used in several responses has
 * one shape, and a change to it affects them all.
 */
import type {
    CategorySorting,
    ChannelCategoryRecord,
    ChannelMemberRecord,
    ChannelRecord,
    ChannelUnreadRecord,
    OrderedChannelCategories,
} from '@/model/channels/types';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {GroupRecord} from '@/model/groups';
import type {CommandRecord} from '@/model/integrations';
import type {
    Participant,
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
import type {SessionRecord, UserNotifyProps, UserRecord, UserStatusRecord, UserTimezone} from '@/model/users/types';
import {id, label, list, number, optional, record, type Shape, table, text} from './shape';

/*
 * The expected shapes of the server's records. A client operation checks the response with one of them. See shape.ts.
 */

/** The response of operations that return no data. */
export interface Acknowledgement {
    status: string;
}

/**
 * Names no field, so `status` is passed on unchecked.
 */
export const acknowledgementShape = record<Acknowledgement>();

/** Accepts any response, because some servers send `null` or `true`, and the app doesn't read it. */
export const noData: Shape<Acknowledgement> = () => ({status: 'OK'});

/**
 * An invalid `notify_props` or `timezone` becomes undefined, so it doesn't cost the whole user.
 * Fields such as `email` aren't named, and so stay as sent.
 */
export const userShape = record<UserRecord>({
    id,
    roles: text,
    username: label,
    first_name: label,
    last_name: label,
    nickname: label,
    notify_props: optional(record<UserNotifyProps>({mention_keys: optional(text)})),
    timezone: optional(record<UserTimezone>({automaticTimezone: text, manualTimezone: text})),
});
export const sessionShape = record<SessionRecord>({id});
export const statusShape = record<UserStatusRecord>({user_id: id});
export const preferenceShape = record<PreferenceRecord>({category: text, name: text, value: text});
export const roleShape = record<RoleRecord>({name: id, permissions: list(text)});

export const teamShape = record<TeamRecord>({id, name: label, display_name: label});
export const teamMemberShape = record<TeamMemberRecord>({team_id: id, user_id: id, roles: text, delete_at: number});
export const teamUnreadShape = record<TeamUnreadRecord>({team_id: id});
export const groupShape = record<GroupRecord>({id, name: label, display_name: label});

export const channelShape = record<ChannelRecord>({
    id,
    team_id: text,
    name: text,
    display_name: label,
    delete_at: number,
    last_post_at: number,
    total_msg_count: number,
    total_msg_count_root: number,
});

/** How far the user has read a channel. */
const readState = {
    last_viewed_at: number,
    msg_count: number,
    msg_count_root: number,
    mention_count: number,
    mention_count_root: number,
};
/**
 * `channelMemberShape` contains the same read state, so a count added to `readState` is checked in
 * both.
 */
export const channelUnreadShape = record<ChannelUnreadRecord>(readState);
export const channelMemberShape = record<ChannelMemberRecord>({channel_id: id, user_id: id, roles: text, ...readState});
/**
 * The cast is only for the compiler. At run time any text passes as `sorting`, even one that
 * `CategorySorting` doesn't list.
 */
export const categoryShape = record<ChannelCategoryRecord>({
    id,
    sorting: text as Shape<CategorySorting>,
    channel_ids: list(id),
});
export const categoryListShape = record<OrderedChannelCategories>({categories: list(categoryShape), order: list(id)});

export const fileShape = record<FileInfoRecord>({id, name: label});
export const emojiShape = record<CustomEmojiRecord>({id, name: id});
export const reactionShape = record<ReactionRecord>({user_id: id, post_id: id, emoji_name: id});
/**
 * Each part of the metadata is optional by itself: if `embeds` isn't a list, it becomes undefined
 * and `files` stays. Within these lists, an invalid entry is skipped and the others are kept.
 */
export const postShape = record<PostRecord>({
    id,
    channel_id: id,
    root_id: text,
    user_id: text,
    pending_post_id: optional(text),
    type: text,
    message: text,
    file_ids: optional(list(id)),
    create_at: number,
    update_at: number,
    delete_at: number,
    metadata: optional(
        record<PostMetadata>({
            embeds: optional(list(record<PostEmbedRecord>({type: text}))),
            emojis: optional(list(emojiShape)),
            files: optional(list(fileShape)),
            reactions: optional(list(reactionShape)),
        }),
    ),
});
/**
 * `posts` is keyed by post id, and `order` lists ids. The two are checked separately, so an id in
 * `order` isn't sure to have a post.
 */
export const postListShape = record<PostListResponse>({order: list(id), posts: table(postShape)});
/**
 * `matches` isn't named here, so it is passed on unchecked.
 */
export const postSearchShape = record<PostSearchResponse>({order: list(id), posts: table(postShape)});

/** Some responses have only the ids of the participants. */
const participantShape: Shape<Participant> = value => {
    // Reads `username` after a check of the id alone, which works because unnamed fields are kept.
    // `{id: 'u1'}` is returned as it is, but with a username the record must also pass
    // `userShape`.
    const participant = record<Participant>({id})(value);
    return participant.username === undefined ? participant : userShape(participant);
};
/**
 * A thread whose post is invalid is invalid too. `threadListShape` then skips that thread, while
 * `total` remains the server's number.
 */
export const threadShape = record<UserThreadRecord>({
    id,
    post: postShape,
    participants: list(participantShape),
    last_viewed_at: number,
    unread_replies: number,
    unread_mentions: number,
});
export const threadListShape = record<UserThreadList>({
    threads: list(threadShape),
    total: number,
    total_unread_threads: number,
    total_unread_mentions: number,
});

export const commandShape = record<CommandRecord>({trigger: id, display_name: text});
