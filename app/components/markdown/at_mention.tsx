/*
 * Shows a mention as a user's display name or as the name that was found, and falls back to the
 * written text when nothing matches. `findMention` searches the store through two callbacks, and
 * its result decides the name, the highlight, the suffix and whether there is a user. Only a
 * mention with a user can be tapped; without one it is a plain span.
 */
import {shallowEqual, useSelector} from 'react-redux';
import {FeedbackTouchable} from '@/components/feedback_touchable';
import {useTheme} from '@/hooks/use_theme';
import {useText} from '@/i18n/use_text';
import type {MentionKey} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {offerCopy} from '@/navigation/copy_menu';
import {showModal} from '@/navigation/helpers';
import {getAllGroupsForReferenceByName, getAllUserMentionKeys} from '@/store/selectors/groups';
import {getTeammateNameDisplaySetting} from '@/store/selectors/preferences';
import {getUserByUsername} from '@/store/selectors/users';
import type {GlobalState} from '@/store/state';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {inlineButton} from './inline_button';
import {findMention} from './mentions';

export interface AtMentionProps {
    /** As written, without the "@". */
    mentionName: string;
    mentionStyle?: string;
    /** The words that mention the current user, when they are not the usual ones. */
    mentionKeys?: readonly MentionKey[];
    /** A tap then does what `onPostPress` says, and opens no profile. */
    isSearchResult?: boolean;
    /**
     * Called only for the mention of a user, and only with `isSearchResult`.
     */
    onPostPress?: () => void;
    disableAtChannelMentionHighlight?: boolean;
}

const getStyles = makeStyleSheetFromTheme(theme => ({
    highlighted: {backgroundColor: theme.mentionHighlightBg, color: theme.mentionHighlightLink},
    suffix: {color: theme.centerChannelColor},
}));

export function AtMention({
    mentionName,
    mentionStyle,
    mentionKeys,
    isSearchResult = false,
    onPostPress,
    disableAtChannelMentionHighlight,
}: AtMentionProps) {
    const text = useText();
    const styles = getStyles(useTheme());
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    // Comparing field by field avoids another render when a store change leads to a new object
    // with the same content.
    const mention = useSelector(
        (state: GlobalState) =>
            findMention(mentionName, {
                findUser: name => getUserByUsername(state, name),
                findGroup: name => getAllGroupsForReferenceByName(state).get(name),
                mentionKeys: mentionKeys ?? getAllUserMentionKeys(state),
                disableAtChannelMentionHighlight,
            }),
        shallowEqual,
    );
    // The "@" is put back because `mentionName` lacks it. The hooks stay above this return, as
    // their order must be the same in each render.
    if (!mention) {
        return `@${mentionName}`;
    }

    const {name, suffix, isHighlighted, user} = mention;
    // The suffix gets neither of these styles, so a highlight ends with the name.
    const look = concatStyles(mentionStyle, isHighlighted && styles.highlighted);
    const openProfile = (userId: string) =>
        showModal(
            'UserProfile',
            text('mobile.routes.user_profile'),
            {userId},
            {topBar: {leftButtons: [{id: 'close-settings', icon: 'close'}]}},
        );
    // What a long press copies can differ from what is shown: the label follows the name display
    // setting, while the copy is "@" and the `name` of the mention.
    return (
        <>
            {user ? (
                <FeedbackTouchable
                    className={concatStyles(inlineButton, look)}
                    onPress={isSearchResult ? onPostPress : () => openProfile(user.id)}
                    onLongPress={() => offerCopy(text, 'mobile.mention.copy_mention', `@${name}`)}
                >
                    @{displayUsername(user, nameDisplay)}
                </FeedbackTouchable>
            ) : (
                <span className={look}>@{name}</span>
            )}
            {suffix && <span className={styles.suffix}>{suffix}</span>}
        </>
    );
}
