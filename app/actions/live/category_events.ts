/*
 * Keeps the current team's sidebar categories up to date with websocket events. A created or
 * deleted category returns a fetch for the caller to run, while an updated one dispatches a
 * delayed fetch itself and returns nothing. A new order needs no request, because the event
 * carries it.
 */
import {withRetry} from '@/actions/server_call';
import {fetchMyCategories, receivedCategoryOrder} from '@/actions/sidebar/load_categories';
import {perServices} from '@/services';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {AppDispatch} from '@/store/store';
import {debounce} from '@/utils/debounce';
import type {EventHandler} from './events';

const UPDATE_WAIT = 1000;

/** Only the current team's categories are shown; the others' are fetched when their team is opened. */
export const handleSidebarCategoryCreated: EventHandler<'sidebar_category_created' | 'sidebar_category_deleted'> =
    ({broadcast: {team_id: teamId = ''}}) =>
    (_dispatch, getState) =>
        teamId === getCurrentTeamId(getState()) ? [withRetry(fetchMyCategories(teamId))] : [];

export const handleSidebarCategoryDeleted = handleSidebarCategoryCreated;

/**
 * The debounced function has to outlive a single event, or each event would start its own timer.
 * One per services object keeps separate apps from sharing a timer.
 */
const refreshOf = perServices(() =>
    debounce((dispatch: AppDispatch, teamId: string) => dispatch(withRetry(fetchMyCategories(teamId))), UPDATE_WAIT),
);

/** Moving one channel changes two categories, and moving several many. */
export const handleSidebarCategoryUpdated: EventHandler<'sidebar_category_updated'> =
    ({broadcast: {team_id: teamId = ''}}) =>
    (dispatch, getState, services) => {
        if (teamId === getCurrentTeamId(getState())) {
            refreshOf(services)(dispatch, teamId);
        }
        return [];
    };

export const handleSidebarCategoryOrderUpdated: EventHandler<'sidebar_category_order_updated'> = ({
    data,
    broadcast: {team_id: teamId = ''},
}) => [receivedCategoryOrder(teamId, data.order)];
