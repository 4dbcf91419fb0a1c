/*
 * Draws one user as a row of a list. It looks up the user, the signed-in user's id and the name
 * setting in the store, so the caller passes only an id. The selection props go on to
 * `SelectableRow`, whose press handler gets that id bound in. `memo` skips a render while the
 * props are the same, but a change in the store still reaches the row through its selectors.
 */
import {memo} from 'react';
import {ChannelIcon} from '@/components/channels/channel_icon';
import {SelectableRow, type SelectableRowProps} from '@/components/kit/rows/selectable_row';
import {BotTag, GuestTag} from '@/components/kit/tag';
import {IntlText} from '@/components/text/intl_text';
import {isGuestUser} from '@/model/roles/roles';
import {displayUsername, isShared} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUser} from '@/store/selectors/users/users';
import {ProfilePicture} from './profile_picture';
import styles from './user_list_row.module.css';

interface Props extends Pick<SelectableRowProps, 'enabled' | 'selectable' | 'selected' | 'testID'> {
    id: string;
    onPress?: (userId: string) => void;
}

/** A user in a picker. Hidden if the user is not in the store. */
export const UserListRow = memo(function UserListRow({id, onPress, testID = '', ...selection}: Props) {
    const user = useSelector(state => getUser(state, id));
    const isMyUser = useSelector(getCurrentUserId) === id;
    const displayName = displayUsername(user, useSelector(getTeammateNameDisplaySetting));
    // Has to stay below the `useSelector` calls: React needs the same hooks in each render, and
    // the user can appear in the store later.
    if (!user) {
        return null;
    }
    const {username} = user;
    // The display name is added only if it differs from the username: "ann" shown as "Ann Lee"
    // gets the extra line, "ann" shown as "ann" does not.
    return (
        <SelectableRow {...selection} onPress={onPress && (() => onPress(id))} testID={testID}>
            <ProfilePicture userId={id} size={32} testID={`${testID}.${id}.profile_picture`} />
            <span className="row-text" data-testid={`${testID}.${id}`}>
                <span className={styles.username}>
                    <span className="line" data-testid={`${testID}.display_username`}>
                        {isMyUser ? <IntlText id="mobile.more_dms.you" values={{username}} /> : `@${username}`}
                    </span>
                    {user.is_bot && <BotTag />}
                    {isGuestUser(user) && <GuestTag />}
                </span>
                {displayName !== username && <small className="line">{displayName}</small>}
                {user.delete_at > 0 && (
                    <small>
                        <IntlText id="mobile.user_list.deactivated" />
                    </small>
                )}
            </span>
            {isShared(user) && <ChannelIcon type="D" shared />}
        </SelectableRow>
    );
});
