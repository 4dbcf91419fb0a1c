import {dismissKeyboard} from '@platform/keyboard';
import {focusForTyping} from '@platform/text_boxes';
import {letTypeAhead} from '@platform/typed_ahead';
import {useCallback, useEffect, useMemo, useRef, useState} from 'react';
import {makeDirectChannel, makeGroupChannel} from '@/actions/direct_messages/create_direct_message';
import {getProfiles, getProfilesInTeam, searchProfiles} from '@/actions/users/profiles';
import {tell} from '@/alerts/alerts';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {SelectedUsers} from '@/components/users/selected_users';
import {UserPicker} from '@/components/users/user_picker';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useIsMounted} from '@/hooks/use_is_mounted';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';
import {isGuestUser} from '@/model/roles/roles';
import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {setButtons, showMainScreen} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import {useSelector, useStore} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getCurrentTeamId, getCurrentUser, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {RemainingHint} from './remaining_hint';

/** The maximum includes the current user. */
const MAX_OTHERS = General.MAX_USERS_IN_GM - 1;
/** From this number of selected people on, the screen says how many more can be added. */
const HINT_COUNT = 5;

const canMessageAllUsers = (state: GlobalState) =>
    getConfig(state).RestrictDirectMessage === General.RESTRICT_DIRECT_MESSAGE_ANY;

/** Returns a function that opens the direct or group channel with some users, and resolves to whether that worked. */
function useOpenConversation() {
    const {dispatch, getState} = useStore();
    const isMounted = useIsMounted();

    const openDirect = async (userId: string) => {
        const state = getState();
        const displayName = displayUsername(getUsers(state).get(userId), getTeammateNameDisplaySetting(state));
        const {error} = await dispatch(makeDirectChannel(userId, true, isMounted));
        if (error) {
            tell({text: 'mobile.open_dm.error', values: {displayName}, error});
        }
        return !error;
    };

    const openGroup = async (userIds: readonly string[]) => {
        const {error} = await dispatch(makeGroupChannel([...userIds], isMounted));
        if (error) {
            tell({text: 'mobile.open_gm.error', error});
        }
        return !error;
    };

    return (userIds: readonly string[]): Promise<boolean> => {
        const [first = ''] = userIds;
        return userIds.length > 1 ? openGroup(userIds) : openDirect(first);
    };
}

/** The people whom the user can send messages. The user is offered as long as nobody else is selected. */
function usePeople(isNobodySelected: boolean) {
    const {getState} = useStore();
    const teamId = useSelector(getCurrentTeamId);
    const myId = useSelector(getCurrentUserId);
    const hasAllUsers = useSelector(canMessageAllUsers);
    const isGuest = isGuestUser(useSelector(getCurrentUser));
    const list = usePagedSearch<UserRecord>({
        getPage: page => (hasAllUsers ? getProfiles(page) : getProfilesInTeam(teamId, page)),
        search: term => searchProfiles(term.toLowerCase(), hasAllUsers ? {} : {team_id: teamId}),
    });
    /** Guests can only see users who are in the store already. */
    const isKnown = useCallback(({id}: UserRecord) => !isGuest || getUsers(getState()).has(id), [isGuest, getState]);
    const isOffered = useCallback(
        (user: UserRecord) => isKnown(user) && (isNobodySelected || user.id !== myId),
        [isKnown, isNobodySelected, myId],
    );
    const people = useMemo(() => list.items.filter(isKnown), [list.items, isKnown]);
    return {list, people, isOffered};
}

/**
 * A searchable list of people to select. A button in the top bar then opens the direct channel with one person, or the
 * group channel with up to seven. A press on the user's own name opens the channel with oneself at once.
 */
export function MoreDirectMessages() {
    const text = useText();
    const openConversation = useOpenConversation();
    const componentId = useComponentId();
    const myId = useSelector(getCurrentUserId);
    const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
    const [starting, setStarting] = useState(false);
    const searchField = useRef<HTMLInputElement>(null);
    const {list, people, isOffered} = usePeople(selectedIds.length === 0);

    const canStart = selectedIds.length > 0 && !starting;
    const startText = text('mobile.more_dms.start');
    useEffect(() => {
        setButtons(componentId, {rightButtons: [{id: 'start-conversation', text: startText, enabled: canStart}]});
    }, [componentId, startText, canStart]);

    const isMounted = useIsMounted();
    const closeModal = useCloseModal();
    const close = () => {
        dismissKeyboard();
        closeModal();
    };

    const start = async (userIds: readonly string[] = selectedIds) => {
        if (starting || !userIds.length) {
            return;
        }
        setStarting(true);
        const opening = openConversation(userIds);
        letTypeAhead(opening);
        if (!(await opening)) {
            setStarting(false);
        } else if (isMounted()) {
            showMainScreen();
        }
    };

    useTopBarButtons(id => {
        if (id === 'start-conversation') {
            start();
        } else if (id === 'close-dms') {
            close();
        }
    });

    const choose = (userId: string) => {
        if (selectedIds.includes(userId)) {
            setSelectedIds(ids => ids.filter(id => id !== userId));
        } else if (userId === myId) {
            start([myId]);
        } else {
            if (selectedIds.length < MAX_OTHERS) {
                setSelectedIds([...selectedIds, userId]);
            }
            if (list.term) {
                // The chosen row disappears with the search. The user can go on with the next name.
                focusForTyping(searchField.current);
                list.setTerm('');
            }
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
            searchField={searchField}
        >
            <SelectedUsers selectedIds={selectedIds} onRemove={choose} testID="more_direct_messages.selected" />
            {selectedIds.length >= HINT_COUNT && <RemainingHint remaining={MAX_OTHERS - selectedIds.length} />}
        </UserPicker>
    );
}
