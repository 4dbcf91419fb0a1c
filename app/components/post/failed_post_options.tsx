/*
 * Lets the user decide what happens to a post after sending has failed. The button only opens the
 * menu; nothing is dispatched until an item is chosen, and then the action gets the whole post.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {removePost} from '@/actions/posts/delete_post';
import {createPost} from '@/actions/posts/send_post';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {useDispatch} from '@/store/react';
import styles from './post.module.css';

/** A button below a post that could not be sent. It opens a menu to retry or delete the post. */
export function FailedPostOptions({post}: {post: PostRecord}) {
    const text = useText();
    const dispatch = useDispatch();
    const open = () => {
        // The keyboard is closed first, so that it doesn't take up room when the menu opens.
        dismissKeyboard();
        // The items keep the post from the render in which the button was clicked, even if the row
        // renders again while the menu is open.
        showModalOverCurrentContext('OptionsModal', {
            title: text('mobile.post.failed_title'),
            items: [
                {text: text('mobile.post.failed_retry'), action: () => dispatch(createPost(post))},
                {text: text('mobile.post.failed_delete'), tone: 'danger', action: () => dispatch(removePost(post))},
            ],
        });
    };
    return (
        <button type="button" className={styles.failed} onClick={open}>
            <OrvicIcon name="information-outline" className="icon-small" />
            {text('mobile.post.failed_title')}
        </button>
    );
}
