import {sendEphemeralPost} from '@/actions/posts/ephemeral_posts';
import type {CommandArgs} from '@/client/integrations';
import type {AppCallResponse, AppContext} from '@/model/apps/types';
import type {PostRecord} from '@/model/posts/types';

/* Text answers of apps, shown as posts that exist on this device only. */

const show = ({app_metadata}: AppCallResponse, text: string, channelId?: string, rootId?: string) =>
    sendEphemeralPost(text, channelId, rootId, app_metadata?.bot_user_id || undefined);

/** Posts `text` in the channel. The answer only gives the bot user who is shown as its author. */
export const postEphemeralCallResponseForChannel = (answer: AppCallResponse, text: string, channelId: string) =>
    show(answer, text, channelId);

/** Posts `text` in the channel or thread in which the command was entered. */
export const postEphemeralCallResponseForCommandArgs = (answer: AppCallResponse, text: string, args: CommandArgs) =>
    show(answer, text, args.channel_id, args.root_id);

/** Posts `text` in the thread of the post that the call was about, or in the channel without one. */
export const postEphemeralCallResponseForContext = (answer: AppCallResponse, text: string, context: AppContext) =>
    show(answer, text, context.channel_id, context.root_id || context.post_id);

/** Posts `text` in the thread of the post. */
export const postEphemeralCallResponseForPost = (answer: AppCallResponse, text: string, post: PostRecord) =>
    show(answer, text, post.channel_id, post.root_id || post.id);
