/*
 * Turns the id of a combined list item into a generated post and shows its user activity as
 * sentences under a system header. The activity travels in the post's props; usernames come from
 * the store, and profiles that may be missing are requested in the background. The sentences are
 * computed on each render, so "Someone" gives way to a name once that user is loaded. Short
 * sentences become one markdown text here, while longer ones go to LastUsersMessage, which can
 * expand.
 */
import {memo, useState} from 'react';
import {getMissingProfilesByUsernames, missingProfiles} from '@/actions/users/profiles';
import {FeedbackTouchable} from '@/components/kit/buttons/feedback_touchable';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import postStyles from '@/components/post/post.module.css';
import {PostBoundary} from '@/components/post/post_boundary';
import {SystemHeader} from '@/components/post/system_header';
import {usePostPress} from '@/components/post/use_post_press';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import type {PostRecord} from '@/model/posts/types';
import type {UserActivity} from '@/model/posts/user_activity';
import {useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {shouldShowJoinLeavePosts} from '@/store/selectors/posts/join_leave';
import {makeGenerateCombinedPost} from '@/store/selectors/posts/post_list';
import {getUsernamesByUserId} from '@/store/selectors/users/profiles';
import {sameFields} from '@/utils/records';
import {type ActivitySentence, getActivitySentences} from './activity_sentences';
import styles from './combined_user_activity.module.css';
import {LastUsersMessage} from './last_users_message';

/**
 * Chooses the text by the number of names: three or more go to the expandable message, two use
 * `two`, and one uses `one_you` or `one`. A `joined_channel` sentence that names only the current
 * user thus reads `combined_system_message.joined_channel.one_you`.
 */
function Sentence({id, ...sentence}: ActivitySentence & {id: string}) {
    const text = useText();
    const {kind, names, startsWithCurrentUser, actor} = sentence;
    if (names.length > 2) {
        return <LastUsersMessage id={id} {...sentence} />;
    }
    // Matters only for a single name: with a second one, `two` is used even if the current user
    // comes first.
    const single = startsWithCurrentUser ? 'one_you' : 'one';
    const values = {firstUser: names[0], secondUser: names[1], actor};
    return <RenderedMarkdown value={text(`combined_system_message.${kind}.${names[1] ? 'two' : single}`, values)} />;
}

function Activity({post, testID}: {post: PostRecord; testID?: string}) {
    const text = useText();
    const locale = useLocale();
    const press = usePostPress({post, showAddReaction: true});
    const activity = post.props.user_activity as UserActivity;
    const user = useSelector(getCurrentUser);
    const showJoinLeave = useSelector(shouldShowJoinLeavePosts);
    const {allUserIds, allUsernames} = activity;
    const usernamesById = useSelector(state => getUsernamesByUserId(state, allUserIds), sameFields);
    useBackgroundLoad(missingProfiles(allUserIds));
    // The names are part of the key, as in `profiles of ann,ben`, so an activity with other names
    // has another key.
    useBackgroundLoad({key: `profiles of ${allUsernames}`, run: getMissingProfilesByUsernames(allUsernames)});

    const sentences = getActivitySentences(activity, {
        userId: user?.id ?? '',
        username: user?.username ?? '',
        showJoinLeave,
        usernamesById,
        locale,
        text,
    });
    return (
        <FeedbackTouchable container {...press} className={postStyles.post} testID={testID}>
            <SystemHeader createAt={post.create_at} />
            <div className={styles.sentences}>
                {sentences.map((sentence, index) => (
                    // biome-ignore lint/suspicious/noArrayIndexKey: sentences may be equal until the names are loaded.
                    <Sentence key={index} id={`${post.id} ${index}`} {...sentence} />
                ))}
            </div>
        </FeedbackTouchable>
    );
}

/**
 * One entry for several system messages about users who joined or left, or whom others added or removed. `postId` is
 * the id of the list item, which contains the ids of these messages.
 */
export const CombinedUserActivity = memo(function CombinedUserActivity({
    postId,
    testID,
}: {
    postId: string;
    testID?: string;
}) {
    // React calls the function passed to useState once, on mount, and keeps the selector that it
    // returns. Each entry therefore has its own selector, which stays the same between renders.
    const [generatePost] = useState(makeGenerateCombinedPost);
    const post = useSelector(state => generatePost(state, postId));
    return (
        post && (
            <PostBoundary post={post}>
                <Activity post={post} testID={testID} />
            </PostBoundary>
        )
    );
});
