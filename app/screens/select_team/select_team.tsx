import {useState} from 'react';
import {startNavigation} from '@/actions/channels/switch_channel';
import {confirmLogout} from '@/actions/session/confirm_logout';
import {addUserToTeam} from '@/actions/teams/join_team';
import {getTeams} from '@/actions/teams/load_teams';
import {handleTeamChange} from '@/actions/teams/switch_team';
import {tell} from '@/alerts/alerts';
import {NetworkIndicator} from '@/components/indicator_bars/network_indicator';
import {SectionHeader} from '@/components/kit/rows/row';
import {EmptyState} from '@/components/kit/states/empty_state';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {PagedList} from '@/components/list/paged_list';
import {TeamRow} from '@/components/teams/team_row';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useIsMounted} from '@/hooks/use_is_mounted';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import {isGuestUser} from '@/model/roles/roles';
import {showMainScreen} from '@/navigation/helpers';
import {useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {leaveTeamsPage} from '@/navigation/team_pages';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {getSortedJoinableTeams} from '@/store/selectors/other_teams';
import {byId} from '@/utils/records';

/** Lists the teams that the user can join. A press joins a team and opens it. Guests only see that they can't join. */
export function SelectTeam(props: ScreenProps['SelectTeam']) {
    return (
        <>
            {/* Keeps the app connected: when somebody adds the user to a team, the app opens it. */}
            {props.userWithoutTeams && <NetworkIndicator />}
            <JoinableTeams {...props} />
        </>
    );
}

function JoinableTeams({currentUrl = '', userWithoutTeams = false}: ScreenProps['SelectTeam']) {
    const text = useText();
    const dispatch = useDispatch();
    const user = useSelector(getCurrentUser);
    const teams = useSelector(state => getSortedJoinableTeams(state, user?.locale));
    const [joining, setJoining] = useState(false);
    const isMounted = useIsMounted();
    const close = useCloseModal();
    const list = usePagedSearch({getPage: getTeams});
    // The store may have teams that were closed while the app received no events.
    const openIds = list.items.length || list.isComplete ? new Set(list.items.map(byId)) : undefined;

    useTopBarButtons(id => {
        if (id === 'close-teams') {
            close();
        } else if (id === 'logout') {
            dispatch(confirmLogout());
        }
    });

    const join = async (teamId: string) => {
        setJoining(true);
        const isLatest = dispatch(startNavigation());
        const {error} = await dispatch(addUserToTeam(teamId, user?.id ?? ''));
        if (error) {
            tell({text: 'mobile.server_ping_failed', error});
            setJoining(false);
            return;
        }
        // The user may have closed this screen, and opened another screen or channel.
        if (isLatest()) {
            dispatch(handleTeamChange(teamId));
        }
        if (userWithoutTeams) {
            leaveTeamsPage();
        } else if (isMounted()) {
            showMainScreen();
        }
    };

    if (joining) {
        return <LoadingSpinner />;
    }
    if (isGuestUser(user)) {
        return <EmptyState title={text('mobile.select_team.guest_cant_join_team')} />;
    }
    return (
        <>
            <div className="column">
                <SectionHeader>{text('mobile.select_team.join_open')}</SectionHeader>
            </div>
            <PagedList
                list={list}
                data={openIds ? teams.filter(({id}) => openIds.has(id)) : teams}
                refreshing={list.refreshing}
                onRefresh={list.refresh}
                shouldRenderSeparator={false}
                loadingText={text('mobile.loading')}
                emptyText={text('mobile.select_team.no_teams')}
                testID="select_team.custom_list"
                renderItem={({id}) => <TeamRow teamId={id} currentUrl={currentUrl} onPress={() => join(id)} />}
            />
        </>
    );
}
