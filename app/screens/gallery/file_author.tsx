/*
 * Shows the picture and name of whoever is behind a file in the gallery, with the channel below.
 * The post is the first source for these; without one, as for a draft, the user comes from the
 * file itself. A webhook's own picture takes the place of the profile picture where the server
 * allows it.
 */
import {WebhookPicture} from '@/components/post/post_profile_picture';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useText} from '@/i18n/use_text';
import {isConversation} from '@/model/channels/channels';
import type {AnyFile} from '@/model/files/files';
import {isFromWebhook} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getAuthorName} from '@/store/selectors/posts/author_name';
import {getPost} from '@/store/selectors/posts/posts';
import {getDisplayName} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import styles from './footer.module.css';

/** The channel's name as in messages: "@ada" for a conversation, "~design" for any other channel. */
function getChannelName(state: GlobalState, channelId: string): string {
    const channel = getChannel(state, channelId);
    // A channel that isn't in the store gives just "~", without a name.
    return `${channel && isConversation(channel) ? '@' : '~'}${channel?.display_name ?? ''}`;
}

/** Whether an integration has replaced the profile picture by its own, and the server allows that. */
const hasOwnPicture = (state: GlobalState, {props}: PostRecord): boolean =>
    getConfig(state).EnablePostIconOverride === 'true' &&
    props.use_user_icon !== 'true' &&
    Boolean(props.override_icon_url);

/** Shows who shared a file, and in which channel. A file of a draft isn't shared yet. */
export function FileAuthor({file}: {file: AnyFile}) {
    const text = useText();
    const post = useSelector(state => getPost(state, file.post_id ?? ''));
    // The post's author comes first, then the user on the file. The empty string keeps this a
    // string for the selectors below when neither is known.
    const userId = post?.user_id ?? file.user_id ?? '';
    const displayname = useSelector(state => (post ? getAuthorName(state, post) : getDisplayName(state, userId)));
    const isOwn = useSelector(state => getCurrentUserId(state) === userId);
    // Without a post, the current channel stands in. The name is rendered only if the file has a
    // post_id, so for a draft it is computed but not shown.
    const channelName = useSelector(state => getChannelName(state, post?.channel_id ?? getCurrentChannelId(state)));
    // The post must come from a webhook and also bring a picture that may be used. If
    // use_user_icon is 'true', for example, the profile picture is shown even when
    // override_icon_url is set.
    const isWebhook = useSelector(state => post !== undefined && isFromWebhook(post) && hasOwnPicture(state, post));
    return (
        <>
            {post && isWebhook ? (
                <WebhookPicture post={post} />
            ) : (
                <ProfilePicture userId={userId} size={32} showStatus={false} />
            )}
            <span className="row-text">
                <span className={`line ${styles.name}`}>
                    {isOwn ? text('channel_header.directchannel.you', {displayname}) : displayname}
                </span>
                {file.post_id && <small className="line">{text('gallery.footer.channel_name', {channelName})}</small>}
            </span>
        </>
    );
}
