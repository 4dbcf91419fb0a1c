/*
 * Joins a user from the store with the name of an emoji into one row, which opens the profile of
 * that user when pressed.
 */
import {EmojiView} from '@/components/emoji_view';
import {Row} from '@/components/kit/rows/row';
import {ProfilePicture} from '@/components/users/profile_picture';
import {displayUsername} from '@/model/users/users';
import {openProfile} from '@/navigation/open/open_profile';
import {useSelector} from '@/store/react';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUser} from '@/store/selectors/users/users';

/** The reaction of one user, whose profile a press opens. Empty until that is loaded. */
export function ReactionRow({userId, emojiName}: {userId: string; emojiName: string}) {
    const user = useSelector(state => getUser(state, userId));
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    // The selector keeps watching the store, so the row appears by itself when the profile
    // arrives.
    if (!user) {
        return null;
    }
    const name = displayUsername(user, nameDisplay);
    return (
        <Row
            leading={<ProfilePicture userId={userId} size={32} showStatus={false} />}
            title={`@${user.username}`}
            value={name === user.username ? undefined : name}
            trailing={
                <span className="emoji">
                    <EmojiView emojiName={emojiName} />
                </span>
            }
            onPress={() => openProfile(userId)}
        />
    );
}
