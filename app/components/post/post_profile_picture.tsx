import {Client4} from '@/client/client4';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {fromAutoResponder, isFromWebhook, isPostPendingOrFailed, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {openProfile} from '@/navigation/open/open_profile';
import {concatStyles} from '@/styles/class_names';
import type {PostRow} from './get_post_row';
import styles from './post.module.css';

const SIZE_PX = 32;

/** The picture that an integration sends with its post, or else an icon. */
export function WebhookPicture({post: {props}}: {post: Pick<PostRecord, 'props'>}) {
    const address = typeof props.override_icon_url === 'string' ? Client4.getAbsoluteUrl(props.override_icon_url) : '';
    const [broken, setBroken] = useBrokenImage();
    return (
        <span className="picture">
            {address && address !== broken ? (
                <img
                    src={address}
                    alt=""
                    className={concatStyles(Boolean(props.override_icon_emoji) && styles.emojiPicture)}
                    onError={() => setBroken(address)}
                />
            ) : (
                <OrvicIcon name="webhook" size={SIZE_PX} />
            )}
        </span>
    );
}

/**
 * The author's picture or, if allowed, the one that an integration has sent with its post. A tap opens the profile,
 * except for posts of integrations. Automatic replies have no picture, system messages only if a bot sent them.
 */
export function PostProfilePicture({post, row}: {post: PostRecord; row: PostRow}) {
    if (fromAutoResponder(post) || (isSystemMessage(post) && !row.isBot)) {
        return null;
    }
    if (isFromWebhook(post)) {
        return row.canOverrideIcon && post.props.use_user_icon !== 'true' ? (
            <WebhookPicture post={post} />
        ) : (
            <ProfilePicture userId={post.user_id} size={SIZE_PX} />
        );
    }
    return (
        <ProfilePicture
            userId={post.user_id}
            size={SIZE_PX}
            button={{
                type: 'button',
                className: concatStyles(isPostPendingOrFailed(post) && styles.pending),
                // The author's name does the same.
                tabIndex: -1,
                'aria-hidden': true,
                onClick: () => openProfile(post.user_id),
            }}
        />
    );
}
