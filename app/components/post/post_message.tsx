import {useCallback} from 'react';
import {showPermalink} from '@/actions/links/permalink';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {useEmojiTable} from '@/hooks/use_emoji_table';
import type {ChannelRecord} from '@/model/channels/types';
import {hasEmojisOnly} from '@/model/emojis/emojis';
import {type PostListLocation, PostListLocations} from '@/model/posts/constants';
import {isEdited} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {MentionKey} from '@/model/users/types';
import {useDispatch, useSelector} from '@/store/react';
import {getCustomEmojisByName} from '@/store/selectors/emojis/emojis';
import {Types} from '@/utils/empty_function';
import {Collapsible} from './collapsible';
import styles from './post.module.css';

interface Props {
    post: PostRecord;
    location?: PostListLocation;
    /** The words to highlight. */
    mentionKeys: MentionKey[];
}

function MessageText({post, location, mentionKeys, baseTextStyle}: Props & {baseTextStyle?: string}) {
    const dispatch = useDispatch();
    const openPost = useCallback(() => dispatch(showPermalink('', post.id)), [dispatch, post.id]);
    return (
        <RenderedMarkdown
            value={post.message}
            baseTextStyle={baseTextStyle}
            isEdited={isEdited(post)}
            isSearchResult={location === PostListLocations.SEARCH}
            onPostPress={openPost}
            mentionKeys={mentionKeys}
            disableAtChannelMentionHighlight={Boolean(post.props?.mentionHighlightDisabled)}
            channelMentions={post.props?.channel_mentions as Record<string, ChannelRecord> | undefined}
            imagesMetadata={post.metadata?.images ?? Types.EMTPY_OBJECT}
        />
    );
}

const ALL_NAMES = {has: () => true};

/**
 * A message that consists of emoji. A few emoji are shown large. Until the emoji table is loaded, all names count as emoji,
 * so that the message has its final height from the start.
 */
function EmojiMessage(props: Props) {
    const table = useEmojiTable();
    const isJumbo = useSelector(state => {
        const customEmojis = table === undefined ? ALL_NAMES : getCustomEmojisByName(state);
        return hasEmojisOnly(props.post.message, customEmojis, table).isJumboEmoji;
    });
    return <MessageText {...props} baseTextStyle={isJumbo ? styles.jumbo : undefined} />;
}

/** Messages up to this size are never collapsed. Longer ones have too many emoji to be shown large. */
const MAX_SHORT_LENGTH = 240;
const MAX_SHORT_LINES = 6;

/** A cheap check that spares most messages the large pattern that matches all emoji. */
const hasWords = (message: string): boolean => /\p{L}/u.test(message.replace(/:[\w+-]+:/g, ''));

function mayBeLong({message, metadata}: PostRecord): boolean {
    return (
        message.length > MAX_SHORT_LENGTH ||
        message.split('\n', MAX_SHORT_LINES + 1).length > MAX_SHORT_LINES ||
        Object.keys(metadata?.images ?? {}).length > 0
    );
}

/** The text of a post. Long text is collapsed, and a text of a few emoji is shown large. */
export function PostMessage(props: Props) {
    if (mayBeLong(props.post)) {
        return (
            <Collapsible id={props.post.id} share={0.5}>
                <MessageText {...props} />
            </Collapsible>
        );
    }
    return hasWords(props.post.message) ? <MessageText {...props} /> : <EmojiMessage {...props} />;
}
