/*
 * Runs a button or menu of a post's attachments, found by its id across all of them. It either
 * opens a dialog and returns its trigger_id, or edits the post to show the choice and returns an
 * empty object.
 */
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {notFound} from '../errors';
import {openDialog} from './dialogs';
import {editPost} from './posts';

/** A button or a menu of a message attachment. One that names a dialog opens it; the others note who chose what. */
export interface PostAction {
    id: string;
    name: string;
    type?: 'button' | 'select';
    options?: Array<{text: string; value: string}>;
    dialog?: string;
}

export interface Attachment {
    actions?: PostAction[];
    footer?: string;
}

const attachmentsOf = ({props}: PostRecord): Attachment[] =>
    Array.isArray(props.attachments) ? props.attachments : [];

export function runPostAction(
    chat: Chat,
    user: UserRow,
    post: PostRecord,
    actionId: string,
    chosen: string,
): {trigger_id?: string} {
    const attachments = attachmentsOf(post);
    const action = attachments.flatMap(({actions = []}) => actions).find(({id}) => id === actionId);
    if (!action) {
        throw notFound('post_action');
    }
    if (action.dialog) {
        return {trigger_id: openDialog(chat, user, action.dialog)};
    }
    // Prefers the option's text, then the chosen value itself, then the action's name, as for a
    // button pressed with an empty value.
    const choice = action.options?.find(({value}) => value === chosen)?.text ?? (chosen || action.name);
    // Compares the action object and not its id, so only the attachment that holds it gets the
    // footer, replacing any earlier one.
    const noted = attachments.map(attachment =>
        attachment.actions?.includes(action) ? {...attachment, footer: `${user.username}: ${choice}`} : attachment,
    );
    editPost(chat, post, post.message, {...post.props, attachments: noted});
    return {};
}
