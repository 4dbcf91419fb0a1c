/*
 * Shows the profile of one user and lets the reader write to them. The user comes from the store;
 * two background loads add what a bot or a user of another server needs, and `UserFacts` picks
 * that up from the store. The header holds the picture and names, the facts follow, and the rows
 * at the end send a message or open configured links. Presses in the top bar arrive as button ids
 * in one handler, which closes the modal or opens the editor.
 */
import {letTypeAhead} from '@platform/typed_ahead';
import {useEffect} from 'react';
import {makeDirectChannel} from '@/actions/direct_messages/create_direct_message';
import {getRemoteClusterInfo, loadBot} from '@/actions/users/profiles';
import {tell} from '@/alerts/alerts';
import {Row} from '@/components/kit/rows/row';
import {BotTag, GuestTag} from '@/components/kit/tag';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useBusy} from '@/hooks/use_busy';
import {useIsMounted} from '@/hooks/use_is_mounted';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {isGuestUser} from '@/model/roles/roles';
import {displayUsername} from '@/model/users/users';
import {dismissAllModalsAndPopToRoot, dismissModal, goToScreen, setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {getUser} from '@/store/selectors/users/users';
import {ProfileLinks} from './profile_links';
import {UserFacts} from './user_facts';
import styles from './user_profile.module.css';

/**
 * The profile of a user, with a button that opens the direct channel. The user's own profile has a button to edit it.
 * Blank if the store lacks the user, whom it doesn't load.
 */
export function UserProfile({userId}: ScreenProps['UserProfile']) {
    const text = useText();
    const {isBusy, run} = useBusy();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const isMounted = useIsMounted();
    const user = useSelector(state => getUser(state, userId));
    const isMe = useSelector(getCurrentUserId) === userId;
    const {ShowFullName} = useSelector(getConfig);
    const displayName = displayUsername(user, useSelector(getTeammateNameDisplaySetting));
    // The user can be undefined here, because the hooks below must run before the check that
    // returns null. The defaults then stand for no bot and no other server.
    const {is_bot: isBot = false, remote_id: remoteId} = user ?? {};

    // Passing undefined keeps the hook in place without a load, as hooks can't be called
    // conditionally.
    useBackgroundLoad(isBot ? {key: `bot ${userId}`, run: loadBot(userId)} : undefined);
    useBackgroundLoad(remoteId ? {key: `server ${remoteId}`, run: getRemoteClusterInfo(remoteId)} : undefined);

    const edit = text('mobile.routes.user_profile.edit');
    // Runs again if the translated label changes. Profiles of other users set no buttons here.
    useEffect(() => {
        if (isMe) {
            const button = {id: 'edit-profile', text: edit, testID: 'user_profile.edit.button'};
            setButtons(componentId, {rightButtons: [button]});
        }
    }, [componentId, edit, isMe]);
    useTopBarButtons(id => {
        if (id === 'close-settings') {
            dismissModal({componentId});
        } else if (id === 'edit-profile') {
            goToScreen('EditProfile', {id: 'mobile.routes.edit_profile'}, {commandType: 'Push'});
        }
    });
    // Has to come after the last hook. Returning earlier would change the number of hooks between
    // renders once the user appears in the store.
    if (!user) {
        return null;
    }

    const sendMessage = async () => {
        // Passes the function itself, not its result, so that the action can ask later whether the
        // screen is still there.
        const {error} = await dispatch(makeDirectChannel(userId, true, isMounted));
        // A failure is reported even if the user has left the screen in the meantime.
        if (error) {
            tell({text: 'mobile.open_dm.error', values: {displayName}, error});
        } else if (isMounted()) {
            await dismissAllModalsAndPopToRoot();
        }
    };
    const isNamed = displayName && (ShowFullName === 'true' || isBot || isGuestUser(user));
    return (
        <main className={`page ${styles.page}`} data-testid="user_profile.screen">
            <header className={`group ${styles.profile}`}>
                <ProfilePicture userId={userId} size={128} testID="user_profile.profile_picture" />
                {isNamed && (
                    <h2>
                        <span data-testid="user_profile.display_name">{displayName}</span>
                        {isBot && <BotTag testID="user_profile.bot_tag" />}
                        {isGuestUser(user) && <GuestTag testID="user_profile.guest_tag" />}
                    </h2>
                )}
                <p data-testid="user_profile.username">@{user.username}</p>
            </header>
            <UserFacts user={user} isMe={isMe} />
            <div className="group">
                <Row
                    icon="send"
                    tone="accent"
                    title={text('mobile.routes.user_profile.send_message')}
                    aria-busy={isBusy}
                    onPress={() => letTypeAhead(run(sendMessage))}
                    testID="user_profile.send_message.action"
                />
                <ProfileLinks user={user} />
            </div>
        </main>
    );
}
