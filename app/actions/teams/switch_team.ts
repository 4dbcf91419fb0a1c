import {selectChannel} from '@/actions/channels/channel_view';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {Preferences} from '@/model/settings/preferences';
import {sortTeamsByUserPreference} from '@/model/teams/teams';
import type {TeamRecord} from '@/model/teams/types';
import {type ActionOf, batchActions} from '@/store/actions';
import {getDefaultChannelForTeams, lastChannelIdForTeam} from '@/store/selectors/channels/default_channel';
import {getConfig} from '@/store/selectors/config';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {get} from '@/store/selectors/settings/preferences';
import {getMyTeams as getStoredTeams} from '@/store/selectors/teams';
import {getDeepLinkUrl} from '@/store/selectors/views';
import type {Thunk} from '@/store/store';
import {getMyTeams} from './load_teams';

/**
 * Returns the team to open by default: the one named `primaryTeam`, or else the first in the user's order. `teamsOrder`
 * is a comma-separated list of ids.
 */
export const selectFirstAvailableTeam = (
    teams: TeamRecord[],
    locale: string,
    teamsOrder = '',
    primaryTeam = '',
): TeamRecord | undefined =>
    teams.find(({name}) => name === primaryTeam.toLowerCase()) ??
    sortTeamsByUserPreference(teams, locale, teamsOrder)[0];

/** Changes the current team and nothing else. Use `handleTeamChange` to switch to a team. */
export const selectTeam = (team: string | TeamRecord): ActionOf<'SELECT_TEAM'> => ({
    type: 'SELECT_TEAM',
    data: typeof team === 'string' ? team : team.id,
});

/**
 * Switches to another team and its last viewed or default channel, or to no channel if neither is stored. An open global
 * threads screen stays.
 */
export const handleTeamChange =
    (teamId: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const state = getState();
        if (teamId === getCurrentTeamId(state)) {
            return;
        }
        // Before the team is first opened, a search can have stored some of its channels. `openTeam` chooses one when all are
        // loaded.
        const canChoose = teamId in state.views.team.lastChannelForTeam || teamId in getDefaultChannelForTeams(state);
        const channelId = canChoose && lastChannelIdForTeam(state, teamId);
        if (channelId) {
            await dispatch(handleSelectChannel(channelId, {teamId, keepsThreadsOpen: true}));
        } else {
            dispatch(batchActions([selectTeam(teamId), selectChannel('')], 'BATCH_SWITCH_TEAM'));
        }
    };

/**
 * Switches to the user's default team. Opens the screen for users without a team, or an error screen if the teams can't
 * be loaded.
 */
export const selectDefaultTeam =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {events}) => {
        const selectFrom = (teams: TeamRecord[]) => {
            const state = getState();
            return selectFirstAvailableTeam(
                teams,
                getCurrentLocale(state),
                get(state, Preferences.TEAMS_ORDER, ''),
                getConfig(state).ExperimentalPrimaryTeam,
            );
        };
        const stored = selectFrom(getStoredTeams(getState()));
        if (stored) {
            return dispatch(handleTeamChange(stored.id));
        }
        const getPlace = () => `${getCurrentUserId(getState())} ${getCurrentTeamId(getState())}`;
        const before = getPlace();
        const {data: teams} = await dispatch(getMyTeams());
        // Meanwhile the user may have switched to a team or signed out.
        if (getPlace() !== before) {
            return;
        }
        if (!teams) {
            events.emit('NAVIGATION_ERROR_TEAMS');
            return;
        }
        const team = selectFrom(teams);
        if (team) {
            return dispatch(handleTeamChange(team.id));
        }
        // A link that is being followed may join a team. If it doesn't, `endDeepLink` comes here again.
        if (!getDeepLinkUrl(getState())) {
            events.emit('NAVIGATION_NO_TEAMS');
        }
    };

/**
 * Opens the default team if none is open, and closes the page for users without a team. Call it when the user has
 * joined a team.
 */
export const enterFirstTeam =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {leaveTeamsPage}) => {
        if (!getCurrentTeamId(getState())) {
            await dispatch(selectDefaultTeam());
        }
        if (getCurrentTeamId(getState())) {
            leaveTeamsPage();
        }
    };
