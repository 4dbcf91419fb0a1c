import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {useText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import {useSelector} from '@/store/react';
import {getUser} from '@/store/selectors/users/users';
import styles from './post.module.css';
import {getSystemSentence, hasSystemSentence} from './system_sentences';

/**
 * A post that the server created, for example when somebody changes the channel's header. Hidden if the post lacks the
 * values for its sentence.
 */
export function SystemMessage({post}: {post: PostRecord}) {
    const text = useText();
    const author = useSelector(state => getUser(state, post.user_id)?.username ?? '');
    const sentence = getSystemSentence(post, author);
    if (hasSystemSentence(post.type) && !sentence) {
        return null;
    }
    const message = sentence ? text(sentence.id, sentence.values) : post.message;
    return sentence?.isPlain ? (
        <p className={styles.system}>{message}</p>
    ) : (
        <RenderedMarkdown
            value={message}
            baseTextStyle={styles.system}
            disableAtChannelMentionHighlight
            disableGallery
        />
    );
}
