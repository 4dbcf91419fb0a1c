import {dismissKeyboard} from '@platform/keyboard';
import {useEffect, useRef} from 'react';
import {editPost} from '@/actions/posts/edit_post';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {ErrorText} from '@/components/kit/fields/error_text';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useFormTexts} from '@/hooks/use_form_texts';
import {useSubmission} from '@/hooks/use_submission';
import {useText} from '@/i18n/use_text';
import {dismissModal, setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getMaxMessageLength} from '@/store/selectors/drafts';
import {getPost} from '@/store/selectors/posts/posts';
import styles from './edit_post.module.css';

/** Edits the message of a post. The close button discards unsaved changes, but they return after Back or a crash. */
export function EditPost({post: openedPost}: ScreenProps['EditPost']) {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const maxLength = useSelector(getMaxMessageLength);
    const field = useRef<HTMLTextAreaElement>(null);
    const post = useSelector(state => getPost(state, openedPost.id)) ?? openedPost;
    // After an edit on another device, the text that was kept here is outdated.
    const form = useFormTexts(`edit_post ${post.id} ${post.edit_at}`, {message: post.message});
    const {message} = form.texts;
    const isChanged = message !== form.saved.message;
    const {isSending, error, setError, submit} = useSubmission(form.forget);

    const {length} = message.trim();
    // An unchanged message is valid, even if the limit was lowered after it was sent.
    const isTooLong = length > maxLength && isChanged;
    const enabled = message !== '' && !isTooLong && !isSending;
    const label = text('edit_post.save');
    useEffect(() => {
        setButtons(componentId, {
            rightButtons: [{id: 'edit-post', text: label, testID: 'edit_post.save.button', enabled}],
        });
    }, [componentId, label, enabled]);

    // Puts the caret at the end of the text.
    useEffect(() => {
        if (!isSending) {
            field.current?.focus();
            field.current?.setSelectionRange(field.current.value.length, field.current.value.length);
        }
    }, [isSending]);

    // Clears the server's error, which was about the old text.
    const change = (next: string) => {
        form.change({message: next});
        setError(undefined);
    };
    const close = () => {
        dismissKeyboard();
        dismissModal({componentId});
    };
    const save = async () => {
        // An unchanged message could undo an edit that this device doesn't know yet.
        if (!isChanged || (await submit(() => dispatch(editPost({...post, message}))))) {
            close();
        }
    };
    useTopBarButtons(id => {
        if (id === 'close-edit-post') {
            if (!isSending) {
                form.forget();
            }
            close();
        } else if (id === 'edit-post' && enabled) {
            save();
        }
    });

    return isSending ? (
        <LoadingSpinner />
    ) : (
        <main className={styles.screen} data-testid="edit_post.screen">
            {isTooLong ? (
                <div className={styles.tooLong}>
                    <ErrorText error={text('mobile.message_length.message_split_left')} testID="edit_post.error.text" />
                    <ErrorText error={`${length} / ${maxLength}`} testID="edit_post.error.text.extra" />
                </div>
            ) : (
                <ErrorText error={error} className={styles.error} testID="edit_post.error.text" />
            )}
            <textarea
                ref={field}
                value={message}
                placeholder={text('edit_post.editPost')}
                aria-label={text('edit_post.editPost')}
                className={styles.message}
                data-text-box
                data-testid="edit_post.message.input"
                onChange={event => change(event.target.value)}
            />
            <Autocomplete field={field} value={message} onChangeText={change} channelId={post.channel_id} />
        </main>
    );
}
