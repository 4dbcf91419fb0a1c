/*
 * Puts together what stands below the header of a post. Most choices were already made in the row,
 * and this code combines them with the location and the state of the post. A deleted post returns
 * early with only a notice, so its text, files and reactions are not rendered.
 */
import {PostEmbed} from '@/components/embeds/post_embed';
import {FileAttachmentList} from '@/components/files/file_attachment_list';
import {ReactionsRow} from '@/components/reactions/reactions_row';
import {IntlText} from '@/components/text/intl_text';
import {type PostListLocation, PostListLocations, Posts} from '@/model/posts/constants';
import {isPostEphemeral, isPostPendingOrFailed} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {concatStyles} from '@/styles/class_names';
import {AddChannelMemberPrompt} from './add_channel_member_prompt';
import {FailedPostOptions} from './failed_post_options';
import type {PostRow} from './get_post_row';
import styles from './post.module.css';
import {PostMessage} from './post_message';

interface Props {
    post: PostRecord;
    row: PostRow;
    location?: PostListLocation;
    /** Whether to show the reactions, with a button to add one. */
    showAddReaction: boolean;
}

/**
 * The message of a post with its embeds, files and reactions, or a notice that the post was deleted. A post that could
 * not be sent has a button to retry or delete it.
 */
export function PostBody({post, row, location, showAddReaction}: Props) {
    // An ephemeral post in a thread doesn't count as a reply unless it is deleted. In the thread
    // itself no post does, so the reply styles appear only in other lists.
    const isReplyPost =
        Boolean(post.root_id) &&
        (!isPostEphemeral(post) || post.state === Posts.POST_DELETED) &&
        location !== PostListLocations.THREAD;
    // The stack style is for a body that may hold more than plain text. The mark for a reply
    // mention needs isReplyPost too, so it can't appear on a root post.
    const className = concatStyles(
        styles.body,
        (row.offersToAddMembers || row.hasEmbed || row.hasReactions || Boolean(post.file_ids?.length)) && styles.stack,
        isReplyPost && styles.replyBody,
        isReplyPost && row.isReplyMention && styles.replyMention,
        isPostPendingOrFailed(post) && styles.pending,
    );

    if (post.delete_at || post.state === Posts.POST_DELETED) {
        return (
            <div className={className}>
                <IntlText id="post_body.deleted" as="p" className={styles.system} />
            </div>
        );
    }
    // The prompt to add members takes the place of the message. Reactions need both flags, so
    // showAddReaction set to false hides existing ones as well. The options for a failed post
    // stand outside the styled element, so they don't get its pending style.
    return (
        <>
            <div className={className}>
                {row.offersToAddMembers ? (
                    <AddChannelMemberPrompt post={post} />
                ) : (
                    post.message && <PostMessage post={post} location={location} mentionKeys={row.mentionKeys} />
                )}
                {row.hasEmbed && <PostEmbed post={post} />}
                {post.file_ids && post.file_ids.length > 0 && (
                    <FileAttachmentList postId={post.id} failed={post.failed} isReplyPost={isReplyPost} />
                )}
                {row.hasReactions && showAddReaction && <ReactionsRow post={post} />}
            </div>
            {post.failed && <FailedPostOptions post={post} />}
        </>
    );
}
