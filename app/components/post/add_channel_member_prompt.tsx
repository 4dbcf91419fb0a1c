import {Fragment} from 'react';
import {addChannelMember} from '@/actions/channels/channel_members';
import {removePost} from '@/actions/posts/delete_post';
import {sendAddToChannelEphemeralPost} from '@/actions/posts/ephemeral_posts';
import {alertErrorWithFallback} from '@/alerts/alerts';
import {AtMention} from '@/components/markdown/inline/at_mention';
import {IntlText} from '@/components/text/intl_text';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import {useDispatch, useStore} from '@/store/react';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentUser} from '@/store/selectors/current';
import styles from './post.module.css';

/** Who was mentioned and did not hear of it, as the server tells. */
interface NotNotified {
    post_id?: string;
    not_in_channel_user_ids?: string[];
    not_in_channel_usernames?: string[];
    /** What older servers call the two. */
    user_ids?: string[];
    usernames?: string[];
    not_in_groups_usernames?: string[];
}

const Mentions = ({names}: {names: readonly string[]}) =>
    names.map((name, index) => (
        <Fragment key={name}>
            {index > 0 &&
                (index === names.length - 1 ? (
                    <IntlText id="post_body.check_for_out_of_channel_mentions.link.and" />
                ) : (
                    ', '
                ))}
            <AtMention mentionName={name} />
        </Fragment>
    ));

/** Offers to add people to the channel who were mentioned in it. */
export function AddChannelMemberPrompt({post}: {post: PostRecord}) {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const once = useSinglePress();
    const record = post.props.add_channel_member as NotNotified;
    const userIds = record.not_in_channel_user_ids ?? record.user_ids ?? [];
    const usernames = record.not_in_channel_usernames ?? record.usernames ?? [];
    const notInGroups = record.not_in_groups_usernames ?? [];
    const {channel_id: channelId, root_id: rootId} = post;
    const channelType = getAllChannels(getState())[channelId]?.type;
    if (!record.post_id || !channelType) {
        return null;
    }

    const announce = (addedUsername: string) => {
        const user = getCurrentUser(getState());
        if (user && rootId) {
            const message = text('api.channel.add_member.added', {addedUsername, username: user.username});
            const post = {message, channel_id: channelId, root_id: rootId};
            dispatch(sendAddToChannelEphemeralPost(user, addedUsername, post));
        }
    };
    /** Whoever could not be added can be tried again: the prompt stays. */
    const addAll = async () => {
        const results = await Promise.all(userIds.map(userId => dispatch(addChannelMember(channelId, userId))));
        results.forEach(({error}, index) => {
            if (!error) {
                announce(usernames[index] ?? '');
            }
        });
        const failure = results.find(({error}) => error);
        if (failure) {
            alertErrorWithFallback(text, failure.error, 'mobile.failed_network_action.title');
        } else {
            dispatch(removePost(post));
        }
    };

    return (
        <div className={styles.system}>
            {usernames.length > 0 && (
                <p>
                    <Mentions names={usernames} />{' '}
                    <IntlText
                        id={
                            usernames.length === 1
                                ? 'post_body.check_for_out_of_channel_mentions.message.one'
                                : 'post_body.check_for_out_of_channel_mentions.message.multiple'
                        }
                    />
                    <button type="button" className={styles.link} onClick={() => once(addAll)}>
                        <IntlText
                            id={
                                channelType === 'P'
                                    ? 'post_body.check_for_out_of_channel_mentions.link.private'
                                    : 'post_body.check_for_out_of_channel_mentions.link.public'
                            }
                        />
                    </button>
                    <IntlText id="post_body.check_for_out_of_channel_mentions.message_last" />
                </p>
            )}
            {notInGroups.length > 0 && (
                <p>
                    <Mentions names={notInGroups} />{' '}
                    <IntlText id="post_body.check_for_out_of_channel_groups_mentions.message" />
                </p>
            )}
        </div>
    );
}
