import {parse} from '@/components/markdown/tree/parse';
import {toSpokenText} from '@/components/markdown/tree/to_plain_text';
import {isCallPost} from '@/components/post/get_post_row';
import {readAttachments} from '@/model/posts/attachments';
import {isFromWebhook, isNotice, isPostEphemeral} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getAutolinkedUrlSchemes} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {makeGetFilesForPost} from '@/store/selectors/files';
import {getAuthorName} from '@/store/selectors/posts/author_name';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {GlobalState} from '@/store/state';

/** A pasted log would be read out for minutes. The user can read the whole message in the list. */
const MAX_LENGTH = 500;

const getFiles = makeGetFilesForPost();

/** Whether screen readers read out a new post: no message of the user, and no system message that others see, too. */
export function isNews(state: GlobalState, post: PostRecord): boolean {
    // Notices that only this user sees are answers to the user, whom the server may name as their author.
    const isOwn = post.user_id === getCurrentUserId(state) && !isFromWebhook(post);
    return isNotice(post) ? isPostEphemeral(post) : !isOwn;
}

/** Returns the author of a post and everything that it says, in the order in which it is shown, for screen readers. */
export function describeNewPost(state: GlobalState, post: PostRecord): string {
    const text = getFormatText(state);
    const name = isNotice(post) ? text('post_info.system') : getAuthorName(state, post);
    if (isCallPost(post)) {
        return text('mobile.calls.post.started', {name});
    }
    const options = {autolinkedUrlSchemes: getAutolinkedUrlSchemes(state), minimumHashtagLength: 1};
    const attachments = readAttachments(post.props?.attachments);
    const parts = [post.message, ...attachments.flatMap(({pretext, title, text}) => [pretext, title, text])];
    const spoken = [
        ...parts.map(part => toSpokenText(parse(part, options))),
        ...getFiles(state, post.id).map(({name}) => name),
    ];
    return `${name}: ${spoken.filter(Boolean).join(', ').slice(0, MAX_LENGTH)}`;
}
