import {useText} from '@/i18n/use_text';
import type {MentionKey} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {offerCopy} from '@/navigation/open/copy_menu';
import {openProfile} from '@/navigation/open/open_profile';
import {useSelector} from '@/store/react';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getAllGroupsForReferenceByName} from '@/store/selectors/users/groups';
import {getAllUserMentionKeys} from '@/store/selectors/users/mention_keys';
import {getUserByUsername} from '@/store/selectors/users/users';
import {sameFields} from '@/utils/records';
import {findMention} from './mentions';
import styles from './mentions.module.css';
import {TextLink} from './text_link';

export interface AtMentionProps {
    /** The name in the message without the "@". It may end with punctuation that doesn't belong to the name. */
    mentionName: string;
    /** Highlights the mention as one of the current user, even if the name belongs to somebody else or to nobody. */
    isOwn?: boolean;
    /** The words that mention the current user. By default, those of the notification settings. */
    mentionKeys?: readonly MentionKey[];
    /** A tap calls `onPostPress` instead of opening the profile. */
    isSearchResult?: boolean;
    onPostPress?: () => void;
    /** Shows "@channel", "@all" and "@here" as plain text. */
    disableAtChannelMentionHighlight?: boolean;
}

/**
 * A mention of a user, a group or the whole channel. Users are shown with their display name, and a tap opens the
 * profile. Unknown names are plain text.
 */
export function AtMention({
    mentionName,
    isOwn = false,
    mentionKeys,
    isSearchResult = false,
    onPostPress,
    disableAtChannelMentionHighlight,
}: AtMentionProps) {
    const text = useText();
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    const mention = useSelector(
        state =>
            findMention(mentionName, {
                findUser: name => getUserByUsername(state, name),
                findGroup: name => getAllGroupsForReferenceByName(state).get(name),
                mentionKeys: mentionKeys ?? getAllUserMentionKeys(state),
                disableAtChannelMentionHighlight,
            }),
        sameFields,
    );
    if (!mention) {
        return isOwn ? <span className={styles.own}>@{mentionName}</span> : `@${mentionName}`;
    }

    const {name, suffix, isHighlighted, user} = mention;
    const className = isHighlighted || isOwn ? styles.own : styles.mention;
    return (
        <>
            {user ? (
                <TextLink
                    href={`#@${name}`}
                    className={className}
                    onPress={isSearchResult ? onPostPress : () => openProfile(user.id)}
                    onLongPress={() => offerCopy(text, 'mobile.mention.copy_mention', `@${name}`)}
                >
                    @{displayUsername(user, nameDisplay)}
                </TextLink>
            ) : (
                <span className={className}>@{name}</span>
            )}
            {suffix}
        </>
    );
}
