/*
 * Renders the mentions that the server put into the props of a post, with a button whose click
 * goes through run to addAll. That function requests the people who are still missing, remembers
 * each success in addedIds and posts the notices. It then either removes the post or shows an
 * error and leaves the prompt for another click. User ids and usernames are parallel lists, so a
 * person's name is found by the position of the id.
 */
import {Fragment, useState} from 'react';
import {handleAddChannelMembers} from '@/actions/channels/channel_members';
import {removePost} from '@/actions/posts/delete_post';
import {sendAddToChannelEphemeralPost} from '@/actions/posts/ephemeral_posts';
import {tell} from '@/alerts/alerts';
import {AtMention} from '@/components/markdown/inline/at_mention';
import {IntlText} from '@/components/text/intl_text';
import {useBusy} from '@/hooks/use_busy';
import {useText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import {useDispatch, useStore} from '@/store/react';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentUser} from '@/store/selectors/current';
import styles from './post.module.css';

/** The people who were mentioned, but not notified because they are not in the channel. The server sends this. */
interface UnnotifiedMentions {
    post_id?: string;
    not_in_channel_user_ids?: string[];
    not_in_channel_usernames?: string[];
    /** The names that older servers use for the two fields above. */
    user_ids?: string[];
    usernames?: string[];
    not_in_groups_usernames?: string[];
}

/**
 * Puts the word for "and" before the last name and commas between the others: three names a, b and
 * c have a comma at index 1 and the word at index 2. A single name has no separator. Names are
 * also the keys, so they must be distinct within a list.
 */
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

/**
 * Names the mentioned people who are not in the channel, and offers to add those whose groups allow it. The post is
 * removed when all are added; an alert tells if that fails. In a thread, a notice that only this user sees names each
 * added person.
 */
export function AddChannelMemberPrompt({post}: {post: PostRecord}) {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    // Clicks go through run, so that a second click during the requests doesn't send them again.
    const {run} = useBusy();
    // The set is changed in place and stays the same object between renders. Nothing on screen
    // depends on it, so adding an id needs no new render.
    const [addedIds] = useState(() => new Set<string>());
    const unnotified = post.props.add_channel_member as UnnotifiedMentions;
    // The older field is read only if the newer one is null or undefined. An empty newer list is
    // kept.
    const userIds = unnotified.not_in_channel_user_ids ?? unnotified.user_ids ?? [];
    const usernames = unnotified.not_in_channel_usernames ?? unnotified.usernames ?? [];
    const notInGroups = unnotified.not_in_groups_usernames ?? [];
    const {channel_id: channelId, root_id: rootId} = post;
    const channelType = getAllChannels(getState())[channelId]?.type;
    // Without a post id, or with a channel that the store doesn't hold, nothing is shown. This
    // return must stay below the hooks, so that they run in the same order at each render.
    if (!unnotified.post_id || !channelType) {
        return null;
    }

    const postAddedNotice = (addedUsername: string) => {
        const user = getCurrentUser(getState());
        if (user && rootId) {
            const message = text('api.channel.add_member.added', {addedUsername, username: user.username});
            // This hides the outer post only within the block. The removal in addAll still gets
            // the prompt itself.
            const post = {message, channel_id: channelId, root_id: rootId};
            dispatch(sendAddToChannelEphemeralPost(user, addedUsername, post));
        }
    };
    /** Keeps the prompt if somebody could not be added, so that the user can retry. */
    const addAll = async () => {
        // With the ids a and x, of which only a was added, the next click requests just x.
        const missingIds = userIds.filter(userId => !addedIds.has(userId));
        const results = await dispatch(handleAddChannelMembers(channelId, missingIds));
        // The results are matched to missingIds by index, so they have to come in the order of the
        // ids that were passed.
        missingIds.forEach((userId, index) => {
            if (!results[index]?.error) {
                addedIds.add(userId);
                // The name needs the position in the full list, since missingIds gets shorter with
                // each retry. Once a is added, x has index 0 in missingIds but still 1 in userIds.
                postAddedNotice(usernames[userIds.indexOf(userId)] ?? '');
            }
        });
        // One alert is enough for several failures, so it shows the first error. The people who
        // were added stay recorded either way.
        const failure = results.find(({error}) => error);
        if (failure) {
            tell({text: 'mobile.failed_network_action.title', error: failure.error});
        } else {
            dispatch(removePost(post));
        }
    };

    // The button belongs to the first paragraph, so there is nothing to click if usernames is
    // empty, even when the list for groups has names. Only the channel type P gets the wording for
    // private channels.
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
                    <button type="button" className={styles.link} onClick={() => run(addAll)}>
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
