/*
 * Offers people outside the current channel in a searchable picker and adds the selected ones in
 * one action. The paged search fetches profiles, while the rows handed to the picker come from a
 * store selector. The selection hook owns the selected ids, the top bar button and the running
 * flag. The picker and the strip of selected users share its `toggle`, so a person can be
 * deselected in either place.
 */
import {useCallback, useMemo} from 'react';
import {handleAddChannelMembers} from '@/actions/channels/channel_members';
import {getTeamStats} from '@/actions/teams/load_teams';
import {getProfilesNotInChannel, searchProfiles} from '@/actions/users/profiles';
import {tell} from '@/alerts/alerts';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {SelectedUsers} from '@/components/users/selected_users';
import {UserPicker} from '@/components/users/user_picker';
import {useBackgroundLoad} from '@/hooks/use_load';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import type {UserRecord} from '@/model/users/types';
import {useSelector} from '@/store/react';
import {getCurrentChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getProfilesNotInCurrentChannel} from '@/store/selectors/users/profiles';
import type {GlobalState} from '@/store/state';
import {useMemberSelection} from './use_member_selection';

/**
 * A missing channel counts as not constrained, so both queries below get a real boolean.
 */
const isGroupConstrained = (state: GlobalState) => Boolean(getCurrentChannel(state)?.group_constrained);

/** A searchable list of the team's members who are not in the current channel. The selected ones are added to it. */
export function ChannelAddMembers() {
    const text = useText();
    const channelId = useSelector(getCurrentChannelId);
    const teamId = useSelector(getCurrentTeamId);
    const myId = useSelector(getCurrentUserId);
    const groupConstrained = useSelector(isGroupConstrained);
    const others = useSelector(getProfilesNotInCurrentChannel);

    // Nothing here reads the result, so the list doesn't wait for it.
    useBackgroundLoad({key: `stats of team ${teamId}`, run: getTeamStats(teamId)});

    // Both queries carry the same team, channel and group limits. Change them together, or a
    // search would offer people whom the plain list leaves out.
    const list = usePagedSearch<UserRecord>({
        getPage: page => getProfilesNotInChannel({teamId, channelId, groupConstrained}, page),
        search: term =>
            searchProfiles(term.toLowerCase(), {
                not_in_channel_id: channelId,
                team_id: teamId,
                group_constrained: groupConstrained,
            }),
    });
    // No `confirm` is passed, so pressing the button with a selection starts the action at once.
    const {selectedIds, toggle, isRunning} = useMemberSelection({
        button: {id: 'add-members', text: text('integrations.add'), testID: 'channel_add_members.add.button'},
        onNobodySelected: () =>
            tell({title: 'channel_header.addMembers', text: 'mobile.channel_members.add_members_alert'}),
        run: userIds => handleAddChannelMembers(channelId, userIds),
        reload: list.refresh,
    });
    // A `delete_at` of 0 or undefined passes; any other number drops the user.
    const active = useMemo(() => others.filter(user => !user.delete_at), [others]);
    const isOther = useCallback(({id}: UserRecord) => id !== myId, [myId]);

    // The spinner unmounts the picker, so no row can be toggled during the action. The ids live in
    // the hook above and survive this: after a partial failure the picker returns with the failed
    // people selected.
    return isRunning ? (
        <LoadingSpinner />
    ) : (
        <UserPicker
            list={list}
            users={active}
            isOffered={isOther}
            selectedIds={selectedIds}
            onPress={toggle}
            testID="channel_add_members"
        >
            <SelectedUsers selectedIds={selectedIds} onRemove={toggle} testID="channel_add_members.selected" />
        </UserPicker>
    );
}
