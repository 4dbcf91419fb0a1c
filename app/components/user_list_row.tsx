/*
 * Renders one user as a row that can be pressed and selected. The id in the props picks the user
 * from the store, and what is shown comes from that record, while `item` is just handed back to
 * `onPress`. Although the component is memoized, its store subscriptions still render it again
 * when the user, the current user or the name setting changes.
 */
import {memo, useCallback} from 'react';
import {useSelector} from 'react-redux';
import {useTheme} from '@/hooks/use_theme';
import {isGuest} from '@/model/roles/roles';
import type {UserRecord} from '@/model/users/types';
import {displayUsername, isShared} from '@/model/users/users';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/preferences';
import {getUser} from '@/store/selectors/users';
import type {GlobalState} from '@/store/state';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {secondaryText} from '@/styles/theme_colors';
import {BotTag} from './bot_tag';
import {ChannelIcon} from './channel_icon';
import type {RowProps} from './custom_list';
import {GuestTag} from './guest_tag';
import {IntlText} from './intl_text';
import {ProfilePicture} from './profile_picture';
import {SelectableRow} from './selectable_row';

/**
 * Cuts a long text with an ellipsis on one line.
 */
const line = {overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap'} as const;

/**
 * `minWidth: 0` lets the text column shrink below the width of its content; without it, a long
 * name would widen the row instead of being cut. `display` is a span and needs `block`, because
 * `overflow` has no effect on inline elements.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    texts: {flex: 1, minWidth: 0, color: theme.centerChannelColor, fontSize: 15, lineHeight: 20},
    username: {display: 'flex', alignItems: 'center', gap: 8},
    name: line,
    display: {...line, display: 'block', color: secondaryText(theme)},
    deactivated: {display: 'block', color: secondaryText(theme), fontSize: 12, lineHeight: 16},
}));

/** A stored user in a picker. */
export const UserListRow = memo(function UserListRow(props: RowProps<UserRecord> & {testID?: string}) {
    // `testID` becomes a prefix: "list" and the id "u1" give "list.u1.profile_picture". The name's
    // test id has no user id, so rows with the same prefix share it.
    const {id, item, onPress, enabled, selectable, selected, testID = ''} = props;
    const styles = getStyles(useTheme());
    const user = useSelector((state: GlobalState) => getUser(state, id));
    const isMyUser = useSelector(getCurrentUserId) === id;
    const displayName = displayUsername(user, useSelector(getTeammateNameDisplaySetting));
    // Keeps the same function between renders until the handler, the id or the item changes.
    const press = useCallback(() => onPress?.(id, item), [onPress, id, item]);
    // This check has to stay below the hooks, because React needs the same hooks in each render,
    // also when the user arrives in the store later.
    if (!user) {
        return null;
    }
    const {username} = user;
    // Without `onPress` the row gets no handler at all, rather than one that does nothing. The
    // second line appears just when it adds something: for the username "ana", a display name "Ana
    // Lima" is shown, but "ana" is not repeated. A `delete_at` of 0 means that the account is
    // active.
    return (
        <SelectableRow
            onPress={onPress && press}
            enabled={enabled}
            selectable={selectable}
            selected={selected}
            testID={testID}
        >
            <ProfilePicture userId={id} size={32} testID={`${testID}.${id}.profile_picture`} />
            <span className={styles.texts} data-testid={`${testID}.${id}`}>
                <span className={styles.username}>
                    <span className={styles.name} data-testid={`${testID}.display_username`}>
                        {isMyUser ? <IntlText id="mobile.more_dms.you" values={{username}} /> : `@${username}`}
                    </span>
                    {user.is_bot && <BotTag />}
                    {isGuest(user) && <GuestTag />}
                </span>
                {displayName !== username && <span className={styles.display}>{displayName}</span>}
                {user.delete_at > 0 && <IntlText id="mobile.user_list.deactivated" className={styles.deactivated} />}
            </span>
            {isShared(user) && <ChannelIcon type="D" shared isInfo size={18} />}
        </SelectableRow>
    );
});
