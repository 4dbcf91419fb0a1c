import {useText} from '@/i18n/use_text';
import type {MentionKey} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {offerCopy} from '@/navigation/open/copy_menu';
import {openProfile} from '@/navigation/open/open_profile';
import {useSelector} from '@/store/react';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getAllGroupsForReferenceByName, getAllUserMentionKeys} from '@/store/selectors/users/groups';
import {getUserByUsername} from '@/store/selectors/users/users';
import {sameFields} from '@/utils/records';
import {findMention} from './mentions';
import styles from './mentions.module.css';
import {TextLink} from './text_link';

export interface AtMentionProps {
    /** As written, without the "@". */
    mentionName: string;
    /** Means the user, whoever else has that name. */
    isOwn?: boolean;
    /** The words that mention the current user, when they are not the usual ones. */
    mentionKeys?: readonly MentionKey[];
    /** A tap then does what `onPostPress` says, and opens no profile. */
    isSearchResult?: boolean;
    onPostPress?: () => void;
    disableAtChannelMentionHighlight?: boolean;
}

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
    const look = isHighlighted || isOwn ? styles.own : styles.mention;
    return (
        <>
            {user ? (
                <TextLink
                    href={`#@${name}`}
                    className={look}
                    onPress={isSearchResult ? onPostPress : () => openProfile(user.id)}
                    onLongPress={() => offerCopy(text, 'mobile.mention.copy_mention', `@${name}`)}
                >
                    @{displayUsername(user, nameDisplay)}
                </TextLink>
            ) : (
                <span className={look}>@{name}</span>
            )}
            {suffix}
        </>
    );
}
