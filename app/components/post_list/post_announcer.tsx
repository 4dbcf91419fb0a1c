import {useState} from 'react';
import type {Load} from '@/actions/loads';
import {PlainTextMarkdown} from '@/components/markdown/plain_text_markdown';
import {useLoadState} from '@/hooks/use_load';
import {isSystemMessage} from '@/model/posts/posts';
import {useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {getDisplayName} from '@/store/selectors/users/users';

/** After an outage, there can be hundreds. */
const MAX_ANNOUNCED = 5;

function Announcement({postId}: {postId: string}) {
    const post = useSelector(state => getPost(state, postId));
    const userId = useSelector(getCurrentUserId);
    const author = useSelector(state => getDisplayName(state, post?.user_id ?? ''));
    if (!post || post.user_id === userId || isSystemMessage(post)) {
        return null;
    }
    return (
        <p>
            {author}: <PlainTextMarkdown value={post.message} />
        </p>
    );
}

interface Props {
    /** The newest first. */
    items: readonly string[];
    /** Loads the list. What it brings is not new to a user who has just opened the list. */
    load: Load;
}

/**
 * Lets screen readers read out the messages of others that arrive while a list is open, at most five at once, and no
 * system messages. The list itself can't be a live region, as it also renders rows when it opens and is scrolled.
 */
export function PostAnnouncer({items, load}: Props) {
    const isLoaded = useLoadState(load).status === 'ready';
    const [newest, setNewest] = useState(items[0]);
    const [arrived, setArrived] = useState<readonly string[]>([]);
    if (items.length > 0 && items[0] !== newest) {
        // Everything is new in a list that was empty.
        const count = newest === undefined ? items.length : Math.max(0, items.indexOf(newest));
        setNewest(items[0]);
        setArrived(isLoaded ? items.slice(0, Math.min(count, MAX_ANNOUNCED)).toReversed() : []);
    }
    return (
        <div role="log" className="visually-hidden">
            {arrived.map(id => (
                <Announcement key={id} postId={id} />
            ))}
        </div>
    );
}
