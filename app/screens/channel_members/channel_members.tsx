/*
 * Shows the members of the current channel and lets a permitted user remove some of them. The
 * paged search supplies the rows, the store's set of member ids narrows them, and the selection
 * hook runs the removal. The single flag `canManage` governs the top bar button, whether rows are
 * selectable and whether they are enabled, so these can't disagree.
 */
import {useMemo} from 'react';
import {handleRemoveChannelMembers} from '@/actions/channels/channel_members';
import {getProfilesInChannel, searchProfiles} from '@/actions/users/profiles';
import {confirm, tell} from '@/alerts/alerts';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {UserPicker} from '@/components/users/user_picker';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import type {UserRecord} from '@/model/users/types';
import {isShared} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {canManageChannelMembers} from '@/store/selectors/channels/channel_permissions';
import {getCurrentChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getProfileSetInCurrentChannel} from '@/store/selectors/users/profiles';
import type {GlobalState} from '@/store/state';
import {useMemberSelection} from './use_member_selection';

/**
 * Both conditions must hold. If there is no current channel, the second one is true and the
 * permission alone decides.
 */
const canManageUsers = (state: GlobalState) =>
    canManageChannelMembers(state) && !getCurrentChannel(state)?.group_constrained;

/**
 * A searchable list of the current channel's members. A user with the permission can select and remove others, unless
 * groups decide who is in the channel.
 */
export function ChannelMembers() {
    const text = useText();
    const channelId = useSelector(getCurrentChannelId);
    const myId = useSelector(getCurrentUserId);
    const canManage = useSelector(canManageUsers);
    // Can be missing. The filter below then keeps only selected rows.
    const memberIds = useSelector(getProfileSetInCurrentChannel);
    const title = 'mobile.routes.channel_members.action';

    // Searching is limited by the channel id just as paging is, so a term doesn't bring up people
    // from outside the channel.
    const list = usePagedSearch<UserRecord>({
        getPage: page => getProfilesInChannel(channelId, page),
        search: term => searchProfiles(term.toLowerCase(), {in_channel_id: channelId}),
    });
    // Without the permission `button` is undefined, and the hook then sets an empty list of
    // buttons on the right of the top bar.
    const {selectedIds, toggle, isRunning} = useMemberSelection({
        button: canManage
            ? {
                  id: 'remove-members',
                  text: text('channel_members_modal.remove'),
                  testID: 'channel_members.remove.button',
              }
            : undefined,
        onNobodySelected: () => tell({title, text: 'mobile.routes.channel_members.action_message'}),
        // `confirm` takes finished texts, whereas `tell` above takes message ids, which is why
        // only this one calls `text`. The names follow the question after a blank line. An answer
        // of false removes nobody and keeps the selection.
        confirm: names =>
            confirm({
                title: text(title),
                text: `${text('mobile.routes.channel_members.action_message_confirm')}\n\n${names}`,
                accept: text('mobile.channel_list.alertYes'),
                decline: text('mobile.channel_list.alertNo'),
            }),
        run: userIds => handleRemoveChannelMembers(channelId, userIds),
        reload: list.refresh,
    });
    // Others can remove members meanwhile. Selected ones stay, so that the selection can be undone.
    const members = useMemo(
        () => list.items.filter(({id}) => memberIds?.has(id) || selectedIds.includes(id)),
        [list.items, memberIds, selectedIds],
    );

    // The user's own row and those of shared users stay visible but disabled, so neither can be
    // selected for removal here.
    return isRunning ? (
        <LoadingSpinner />
    ) : (
        <UserPicker
            list={list}
            users={members}
            selectedIds={selectedIds}
            selectable={canManage}
            isEnabled={user => canManage && user.id !== myId && !isShared(user)}
            onPress={toggle}
            testID="channel_members"
        />
    );
}
