import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {useText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import {useSelector} from '@/store/react';
import {getUser} from '@/store/selectors/users/users';
import styles from './post.module.css';
import {getSystemSentence, hasSystemSentence} from './system_sentences';

/** What the server says by itself, in a sentence. */
export function SystemMessage({post}: {post: PostRecord}) {
    const text = useText();
    const author = useSelector(state => getUser(state, post.user_id)?.username ?? '');
    const sentence = getSystemSentence(post, author);
    if (hasSystemSentence(post.type) && !sentence) {
        return null;
    }
    const words = sentence ? text(sentence.id, sentence.values) : post.message;
    return sentence?.isPlain ? (
        <p className={styles.system}>{words}</p>
    ) : (
        <RenderedMarkdown value={words} baseTextStyle={styles.system} disableAtChannelMentionHighlight disableGallery />
    );
}
