/*
 * Draws the interactive parts of a message attachment and sends the user's choice to the server
 * through store actions. Each action becomes a menu or a button, which stays disabled or busy
 * until its request has settled. Both pass the result on to one function that reports errors, so a
 * failed action leaves the component usable.
 */
import {doPostActionWithCookie, selectAttachmentMenuAction} from '@/actions/integrations/attachment_actions';
import {tell} from '@/alerts/alerts';
import {AutocompleteSelector} from '@/components/autocomplete_selector/autocomplete_selector';
import {useBusy} from '@/hooks/use_busy';
import type {Choice} from '@/model/forms/fields';
import type {PostActionRecord} from '@/model/posts/attachments';
import {useDispatch, useSelector} from '@/store/react';
import {EmbedButton} from './embed_button';
import styles from './embeds.module.css';
import {getButtonColor} from './status_colors';

interface Props {
    action: PostActionRecord;
    postId: string;
}

/** Shows an alert if an action failed. */
function alertFailure({error}: {error?: unknown}) {
    if (error !== undefined) {
        tell({text: 'apps.error.unknown', error});
    }
}

function AttachmentButton({action: {id, name, cookie, style, disabled}, postId}: Props) {
    const dispatch = useDispatch();
    return (
        <EmbedButton
            label={name}
            color={getButtonColor(style)}
            disabled={disabled}
            onPress={() => dispatch(doPostActionWithCookie(postId, id, cookie)).then(alertFailure)}
        />
    );
}

function AttachmentMenu({action, postId}: Props) {
    const {id, name, data_source, options, default_option, disabled} = action;
    const dispatch = useDispatch();
    const {isBusy, run} = useBusy();
    // Kept in the store by post and action, so the choice outlasts this component. It takes
    // precedence over the default.
    const chosen = useSelector(state => state.views.post.submittedMenuActions[postId]?.[id]);
    // A default that matches none of the options selects nothing.
    const defaultChoice = default_option ? options.find(({value}) => value === default_option) : undefined;
    const choose = ({text, value}: Choice) =>
        run(() => dispatch(selectAttachmentMenuAction(postId, id, text, value)).then(alertFailure));
    // An empty `data_source` becomes undefined, so that it counts as no source and the options are
    // used.
    return (
        <AutocompleteSelector
            placeholder={name}
            dataSource={data_source || undefined}
            options={options}
            selected={chosen ?? defaultChoice}
            disabled={disabled || isBusy}
            onSelected={choice => choose(choice as Choice)}
        />
    );
}

/** The buttons and menus of an attachment. An alert says if an action has failed. */
export const AttachmentActions = ({actions, postId}: {actions: readonly PostActionRecord[]; postId: string}) => (
    <div className={styles.actions}>
        {actions.map(action => {
            // Anything but 'select' becomes a button, also an action without a type.
            const Action = action.type === 'select' ? AttachmentMenu : AttachmentButton;
            return <Action key={action.id} action={action} postId={postId} />;
        })}
    </div>
);
