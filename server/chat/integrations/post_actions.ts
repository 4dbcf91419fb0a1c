import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {ApiError, notFound} from '../errors';
import {getChannel} from '../rules/channels/channel_access';
import {editPost} from '../rules/posts/posts';
import {whisper} from '../rules/posts/whisper';
import {openDialog} from './dialogs/dialogs';

/** A button or a menu of a message attachment. Without an effect of its own it notes who chose what. */
export interface PostAction {
    id: string;
    name: string;
    type?: 'button' | 'select';
    options?: Array<{text: string; value: string}>;
    /** The name of the dialog that it opens. */
    dialog?: string;
    /** What it tells whoever pressed it. */
    answer?: string;
    /** The reason for which it always fails. */
    failure?: string;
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
    if (action.failure) {
        throw new ApiError(400, 'api.post.do_action.action_integration.app_error', action.failure);
    }
    if (action.dialog) {
        return {trigger_id: openDialog(chat, user, action.dialog)};
    }
    if (action.answer) {
        const {user_id, root_id} = post;
        whisper(chat, user, getChannel(chat, post.channel_id), {user_id, root_id, message: action.answer});
        return {};
    }
    const named = chat.db.users.get(chosen)?.username ?? chat.db.channels.get(chosen)?.display_name ?? chosen;
    const choice = action.options?.find(({value}) => value === chosen)?.text ?? (named || action.name);
    const noted = attachments.map(attachment =>
        attachment.actions?.includes(action) ? {...attachment, footer: `${user.username}: ${choice}`} : attachment,
    );
    editPost(chat, post, post.message, {...post.props, attachments: noted});
    return {};
}
