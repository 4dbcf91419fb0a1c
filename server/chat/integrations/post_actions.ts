import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {ApiError, notFound} from '../errors';
import {isRecord} from '../http';
import {canRead, getChannel} from '../rules/channels/channel_access';
import {sendEphemeralPost} from '../rules/posts/ephemeral_post';
import {editPost} from '../rules/posts/posts';
import {canSeeUser} from '../rules/users/find_users';
import {openDialog} from './dialogs/dialogs';

/** A button or menu of a message attachment. By default, it shows the user's choice below the attachment. */
export interface PostAction {
    id: string;
    name: string;
    type?: 'button' | 'select';
    options?: Array<{text: string; value: string}>;
    /** The name of the dialog to open. */
    dialog?: string;
    /** The text of an ephemeral post to the user. */
    answer?: string;
    /** The message of the error with which the action always fails. */
    failure?: string;
}

export interface Attachment {
    actions?: PostAction[];
    footer?: string;
}

/** Returns the records in a list. Users can send attachments, too, so any value can be there. */
const readList = <T>(value: T[] | undefined): T[] => (Array.isArray(value) ? value.filter(isRecord) : []);

const attachmentsOf = ({props}: PostRecord): Attachment[] => readList(props.attachments as Attachment[]);

/** Returns the name of a user or channel. Undefined for other ids, and for those that the viewer may not see. */
function getName(chat: Chat, viewer: UserRow, id: string): string | undefined {
    const user = chat.db.users.get(id);
    const channel = chat.db.channels.get(id);
    if (user) {
        return canSeeUser(chat, viewer)(user) ? user.username : undefined;
    }
    return channel && canRead(chat, viewer, channel) ? channel.display_name : undefined;
}

/** Runs an action that a user has chosen. `chosen` is the value of a menu's option, or the id of a user or channel. */
export function runPostAction(
    chat: Chat,
    user: UserRow,
    post: PostRecord,
    actionId: string,
    chosen: string,
): {trigger_id?: string} {
    const attachments = attachmentsOf(post);
    const action = attachments.flatMap(({actions}) => readList(actions)).find(({id}) => id === actionId);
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
        sendEphemeralPost(chat, user, getChannel(chat, post.channel_id), {user_id, root_id, message: action.answer});
        return {};
    }
    const named = getName(chat, user, chosen) ?? chosen;
    const choice = readList(action.options).find(({value}) => value === chosen)?.text ?? (named || action.name);
    const updated = attachments.map(attachment =>
        readList(attachment.actions).includes(action)
            ? {...attachment, footer: `${user.username}: ${choice}`}
            : attachment,
    );
    editPost(chat, post, post.message, {...post.props, attachments: updated});
    return {};
}
