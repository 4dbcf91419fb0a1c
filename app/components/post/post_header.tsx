/*
 * Renders the line above a post and, in a channel, the line that names whose post is being
 * answered. The row supplies the names and flags, and the post itself tells whether it came from a
 * webhook or an automatic responder. These facts together decide whether the name can be clicked
 * and which tag follows it. The reply button has to pass two checks: one here for the post, and
 * one in the button for the list.
 */
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {BotTag, GuestTag, Tag} from '@/components/kit/tag';
import {IntlText} from '@/components/text/intl_text';
import {TimeText} from '@/components/text/time_text';
import {CustomStatusEmoji} from '@/components/users/custom_status_emoji';
import {useText} from '@/i18n/use_text';
import {goToThread} from '@/model/events';
import {type PostListLocation, PostListLocations, Posts} from '@/model/posts/constants';
import {
    fromAutoResponder,
    isFromWebhook,
    isPostEphemeral,
    isPostPendingOrFailed,
    isSystemMessage,
} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {openProfile} from '@/navigation/open/open_profile';
import {concatStyles} from '@/styles/class_names';
import type {PostRow} from './get_post_row';
import styles from './post.module.css';

interface Props {
    post: PostRecord;
    row: PostRow;
    location?: PostListLocation;
    /** If false, only root posts with replies have the button. */
    shouldRenderReplyButton: boolean;
}

/**
 * Unlike the check in the post body, this one ignores the location. An ephemeral post with a root
 * counts as a reply only once it is deleted.
 */
const isReply = (post: PostRecord): boolean =>
    Boolean(post.root_id) && (!isPostEphemeral(post) || post.state === Posts.POST_DELETED);

/** Opens the thread. */
function ReplyButton({post, row, location, shouldRenderReplyButton}: Props) {
    const text = useText();
    // Search results hide the number but not the button, because the condition below reads
    // row.replyCount. With 3 replies, a channel shows the icon and 3, and a search shows the icon
    // alone.
    const count = location === PostListLocations.SEARCH ? 0 : row.replyCount;
    const label = text('mobile.post_info.reply');
    // The caller can ask for the button on each post that gets this far. Otherwise it needs at
    // least one reply and no line about another root post. The number is also part of the label,
    // as the label replaces the content for screen readers.
    return (
        (shouldRenderReplyButton || (!row.rootPostAuthor && row.replyCount > 0)) && (
            <button
                type="button"
                className={styles.reply}
                aria-label={count > 0 ? `${label}, ${text('threads.replies', {count})}` : label}
                onClick={() => goToThread(post)}
            >
                <OrvicIcon name="reply-outline" className="icon-small" />
                {count > 0 && count}
            </button>
        )
    );
}

/**
 * Only a person with a known name can be clicked to open the profile. An empty name is replaced by
 * a general word and stays plain text.
 */
function AuthorName({name, userId, isAutomated}: {name: string; userId: string; isAutomated: boolean}) {
    const text = useText();
    const className = concatStyles('line', styles.author);
    return isAutomated || !name ? (
        <span className={className}>{name || text('channel_loader.someone')}</span>
    ) : (
        <button type="button" className={className} onClick={() => openProfile(userId)}>
            {name}
        </button>
    );
}

/**
 * The author, tags and time of a post. In a channel without collapsed threads, root posts also have a button to reply,
 * and the first of successive replies names the author of the root post.
 */
export function PostHeader(props: Props) {
    const {post, row, location} = props;
    const isAutoResponder = fromAutoResponder(post);
    // A webhook post is treated like a bot's, whatever account it was posted with. It gets the bot
    // tag and shows no custom status.
    const isBotOrWebhook = row.isBot || isFromWebhook(post);
    // At most one of the three tags is shown: bot comes before guest, and guest before automatic
    // responder. An automatic reply from a guest therefore has only the guest tag. In the line
    // below the header, a name that ends in s gets a bare apostrophe, and other names get one with
    // an s.
    return (
        <>
            <header className={concatStyles(styles.head, isPostPendingOrFailed(post) && styles.pending)}>
                <AuthorName
                    name={row.authorName}
                    userId={post.user_id}
                    isAutomated={isBotOrWebhook || isAutoResponder}
                />
                {row.hasStatus && !isBotOrWebhook && !isSystemMessage(post) && (
                    <CustomStatusEmoji userID={post.user_id} />
                )}
                {isBotOrWebhook && <BotTag />}
                {!isBotOrWebhook && row.isGuest && <GuestTag />}
                {!isBotOrWebhook && !row.isGuest && isAutoResponder && <Tag id="post_info.auto_responder" />}
                <TimeText value={post.create_at} isMilitaryTime={row.isMilitaryTime} timezone={row.timezone} />
                {row.hasReplyButton && !isReply(post) && <ReplyButton {...props} />}
            </header>
            {row.rootPostAuthor && location === PostListLocations.CHANNEL && (
                <IntlText
                    id="post_body.commentedOn"
                    as="p"
                    className={styles.commentedOn}
                    values={{name: row.rootPostAuthor, apostrophe: row.rootPostAuthor.endsWith('s') ? "'" : "'s"}}
                />
            )}
        </>
    );
}
