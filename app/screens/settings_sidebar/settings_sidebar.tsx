/*
 * Builds the drawer of the signed-in user as groups of rows. Most rows open a modal through
 * `openModal`, which makes a press handler that first closes the drawer and then shows the screen
 * with a close button. The two status rows manage their own presses and decide themselves when the
 * drawer closes. Signing out goes through a confirmation. Everything depends on the current user,
 * and without one nothing is drawn.
 */
import {confirmLogout} from '@/actions/session/confirm_logout';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Row} from '@/components/kit/rows/row';
import {IntlText} from '@/components/text/intl_text';
import {ProfilePicture} from '@/components/users/profile_picture';
import type {MessageId} from '@/i18n/messages';
import type {UserRecord} from '@/model/users/types';
import {getFullName} from '@/model/users/users';
import {closeSettingsSideMenu, showModal} from '@/navigation/helpers';
import type {ScreenId, ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {isCustomStatusEnabled} from '@/store/selectors/users/custom_status';
import {CustomStatusRow} from './custom_status_row';
import styles from './settings_sidebar.module.css';
import {StatusRow} from './status_row';

/**
 * The status is left off the picture because `StatusRow` shows it just below.
 */
const SettingsSidebarUserInfo = ({user, onPress}: {user: UserRecord; onPress: () => void}) => (
    <Row
        leading={<ProfilePicture userId={user.id} size={48} showStatus={false} />}
        title={`@${user.username}`}
        description={getFullName(user)}
        onPress={onPress}
        testID="settings_sidebar.user"
    />
);

interface ItemProps {
    /**
     * Serves as the label here. The same id is passed to `openModal` where the row opens a screen,
     * so the title of that screen matches the row.
     */
    i18nId: MessageId;
    iconName: GlyphName;
    /** Shows the row in the colour of errors. */
    isDestructor?: boolean;
    /**
     * Passed on to `Row` as it is, so closing the drawer is up to the handler.
     */
    onPress: () => void;
    testID: string;
}

/**
 * The remaining props, `onPress` and `testID`, are spread onto `Row`. A prop added to `ItemProps`
 * goes there too unless it is taken out by name here, as the first three are.
 */
const SettingsSidebarItem = ({i18nId, iconName, isDestructor, ...row}: ItemProps) => (
    <Row icon={iconName} title={<IntlText id={i18nId} />} tone={isDestructor ? 'danger' : undefined} {...row} />
);

/** The drawer with the user's own profile, status, lists and settings, and the button for signing out. */
export function SettingsSidebar() {
    const dispatch = useDispatch();
    const user = useSelector(getCurrentUser);
    const hasCustomStatus = useSelector(isCustomStatusEnabled);
    // The user can be missing from the store. This return has to stay below the hooks, because
    // React needs the same hooks in the same order on each render.
    if (!user) {
        return null;
    }

    // Returns a handler and does not open anything itself, so it can be called while rendering.
    // The type parameter ties `passProps` to the screen: `UserProfile` takes a `userId`, for
    // example. The default is cast, so the compiler does not notice when a screen with required
    // props is opened without them.
    const openModal =
        <N extends ScreenId>(name: N, id: MessageId, passProps = {} as ScreenProps[N]) =>
        () => {
            // The drawer is closed before the modal is shown, so it is not left open behind it.
            closeSettingsSideMenu();
            // The button only reports its id. The opened screen has to react to "close-settings"
            // itself, as `Settings` does by dismissing the modal, so a new id must be changed in
            // both places.
            showModal(name, {id}, passProps, {
                topBar: {leftButtons: [{id: 'close-settings', icon: 'close'}]},
            });
        };
    // Closes the drawer before the confirmation is asked for. If the user then cancels, the drawer
    // remains closed.
    const leave = () => {
        closeSettingsSideMenu();
        dispatch(confirmLogout());
    };

    return (
        <div className={`page ${styles.sidebar}`}>
            <div className="group">
                <SettingsSidebarUserInfo
                    user={user}
                    onPress={openModal('UserProfile', 'mobile.routes.user_profile', {userId: user.id})}
                />
            </div>
            <div className="group">
                <StatusRow userId={user.id} />
                {hasCustomStatus && <CustomStatusRow />}
            </div>
            <div className="group">
                <SettingsSidebarItem
                    iconName="at"
                    i18nId="search_header.title2"
                    onPress={openModal('RecentMentions', 'search_header.title2')}
                    testID="settings_sidebar.recent_mentions"
                />
                <SettingsSidebarItem
                    iconName="bookmark-outline"
                    i18nId="search_header.title3"
                    onPress={openModal('SavedPosts', 'search_header.title3')}
                    testID="settings_sidebar.saved_posts"
                />
            </div>
            <div className="group">
                <SettingsSidebarItem
                    iconName="pencil-outline"
                    i18nId="mobile.routes.edit_profile"
                    onPress={openModal('EditProfile', 'mobile.routes.edit_profile', {
                        commandType: 'ShowModal',
                    })}
                    testID="settings_sidebar.edit_profile"
                />
                <SettingsSidebarItem
                    iconName="settings-outline"
                    i18nId="mobile.routes.settings"
                    onPress={openModal('Settings', 'mobile.routes.settings')}
                    testID="settings_sidebar.settings"
                />
            </div>
            <div className="group">
                <SettingsSidebarItem
                    iconName="exit-to-app"
                    i18nId="sidebar_right_menu.logout"
                    isDestructor
                    onPress={leave}
                    testID="settings_sidebar.logout"
                />
            </div>
        </div>
    );
}
