import {dismissKeyboard} from '@platform/keyboard';
import {useCallback, useEffect, useMemo, useState} from 'react';
import {setChannelDisplayName} from '@/actions/channels/channel_view';
import {makeDirectChannel, makeGroupChannel} from '@/actions/conversations/open_conversation';
import {getProfiles, getProfilesInTeam, searchProfiles} from '@/actions/users/profiles';
import {alertErrorWithFallback} from '@/alerts/alerts';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {UserPicker} from '@/components/users/user_picker';
import {useCloseModal} from '@/hooks/use_close_modal';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import {getGroupDisplayNameFromUserIds} from '@/model/channels/channel_names';
import {General} from '@/model/general';
import {isGuestUser} from '@/model/roles/roles';
import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {closeMainSideMenu, setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getCurrentTeamId, getCurrentUser, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {SelectedUsersBar} from './selected_users_bar';

/** The user is the eighth. */
const MOST_OTHERS = General.MAX_USERS_IN_GM - 1;

const isAnybodyWithinReach = (state: GlobalState) =>
    getConfig(state).RestrictDirectMessage === General.RESTRICT_DIRECT_MESSAGE_ANY;

/** Opens a conversation with one or several people. */
export function MoreDirectMessages() {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const componentId = useComponentId();
    const teamId = useSelector(getCurrentTeamId);
    const myId = useSelector(getCurrentUserId);
    const reachesEverybody = useSelector(isAnybodyWithinReach);
    const amGuest = isGuestUser(useSelector(getCurrentUser));
    const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
    const [starting, setStarting] = useState(false);

    const list = usePagedSearch<UserRecord>({
        getPage: page => (reachesEverybody ? getProfiles(page) : getProfilesInTeam(teamId, page)),
        search: term => searchProfiles(term.toLowerCase(), reachesEverybody ? {} : {team_id: teamId}),
    });

    const canStart = selectedIds.length > 0 && !starting;
    const startText = text('mobile.more_dms.start');
    useEffect(() => {
        setButtons(componentId, {rightButtons: [{id: 'start-conversation', text: startText, enabled: canStart}]});
    }, [componentId, startText, canStart]);

    /** Guests learn only of people whom they know already. */
    const isKnown = useCallback(({id}: UserRecord) => !amGuest || getUsers(getState()).has(id), [amGuest, getState]);
    const isAlone = selectedIds.length === 0;
    const isOffered = useCallback(
        (user: UserRecord) => isKnown(user) && (isAlone || user.id !== myId),
        [isKnown, isAlone, myId],
    );
    const people = useMemo(() => list.items.filter(isKnown), [list.items, isKnown]);

    const closeModal = useCloseModal();
    const close = () => {
        dismissKeyboard();
        closeModal();
    };

    const openDirect = async (userId: string) => {
        const state = getState();
        const displayName = displayUsername(getUsers(state).get(userId), getTeammateNameDisplaySetting(state));
        dispatch(setChannelDisplayName(displayName));
        const {error} = await dispatch(makeDirectChannel(userId));
        if (error) {
            alertErrorWithFallback(text, error, 'mobile.open_dm.error', {displayName});
        }
        return !error;
    };

    const openGroup = async (userIds: readonly string[]) => {
        const {error} = await dispatch(makeGroupChannel([...userIds]));
        if (error) {
            alertErrorWithFallback(text, error, 'mobile.open_gm.error');
            return false;
        }
        const state = getState();
        const nameDisplay = getTeammateNameDisplaySetting(state);
        dispatch(setChannelDisplayName(getGroupDisplayNameFromUserIds(userIds, getUsers(state), myId, nameDisplay)));
        return true;
    };

    const start = async (userIds: readonly string[] = selectedIds) => {
        const [first] = userIds;
        if (starting || !first) {
            return;
        }
        setStarting(true);
        const {displayName} = getState().views.channel;
        if (await (userIds.length > 1 ? openGroup(userIds) : openDirect(first))) {
            closeMainSideMenu();
            close();
        } else {
            setStarting(false);
            dispatch(setChannelDisplayName(displayName));
        }
    };

    useTopBarButtons(id => {
        if (id === 'start-conversation') {
            start();
        } else if (id === 'close-dms') {
            close();
        }
    });

    const remove = (userId: string) => setSelectedIds(ids => ids.filter(id => id !== userId));

    const choose = (userId: string) => {
        if (selectedIds.includes(userId)) {
            remove(userId);
        } else if (userId === myId) {
            start([myId]);
        } else {
            if (selectedIds.length < MOST_OTHERS) {
                setSelectedIds([...selectedIds, userId]);
            }
            list.setTerm('');
        }
    };

    return starting ? (
        <LoadingSpinner />
    ) : (
        <UserPicker
            list={list}
            users={people}
            isOffered={isOffered}
            selectedIds={selectedIds}
            onPress={choose}
            testID="more_direct_messages"
        >
            <SelectedUsersBar selectedIds={selectedIds} warnCount={5} maxCount={MOST_OTHERS} onRemove={remove} />
        </UserPicker>
    );
}
