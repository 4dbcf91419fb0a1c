import {fetchMyCategories, receivedCategoryOrder} from '@/actions/sidebar/load_categories';
import {perServices} from '@/services';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {AppDispatch} from '@/store/store';
import {debounce} from '@/utils/debounce';
import {loadForEvent} from '../resync_state';
import type {EventHandler} from './event_types';

const UPDATE_DELAY_MS = 1000;

/** Reloads the sidebar categories of the current team. Those of other teams are loaded when the user opens the team. */
export const handleSidebarCategoryCreated: EventHandler<'sidebar_category_created' | 'sidebar_category_deleted'> =
    ({broadcast: {team_id: teamId = ''}}) =>
    (_dispatch, getState) =>
        teamId === getCurrentTeamId(getState()) ? [loadForEvent(fetchMyCategories(teamId))] : [];

export const handleSidebarCategoryDeleted = handleSidebarCategoryCreated;

const getReload = perServices('category reload', () =>
    debounce(
        (dispatch: AppDispatch, teamId: string) => dispatch(loadForEvent(fetchMyCategories(teamId))),
        UPDATE_DELAY_MS,
    ),
);

/** Reloads the categories of the current team. Debounced, because moving a channel updates several categories. */
export const handleSidebarCategoryUpdated: EventHandler<'sidebar_category_updated'> =
    ({broadcast: {team_id: teamId = ''}}) =>
    (dispatch, getState, services) => {
        if (teamId === getCurrentTeamId(getState())) {
            getReload(services)(dispatch, teamId);
        }
        return [];
    };

export const handleSidebarCategoryOrderUpdated: EventHandler<'sidebar_category_order_updated'> = ({
    data,
    broadcast: {team_id: teamId = ''},
}) => [receivedCategoryOrder(teamId, data.order)];
