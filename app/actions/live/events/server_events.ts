import {startLoad} from '@/actions/loads';
import {appBindings, fetchThreadAppBindings} from '@/apps/fetch_bindings';
import type {InteractiveDialogRecord} from '@/model/integrations';
import {appsEnabled, getThreadAppsBindingsChannelId} from '@/store/selectors/apps';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {semverFromServerVersion} from '@/utils/version';
import type {EventActions, EventHandler} from './event_types';

const reportVersion =
    (version: string): Thunk =>
    (_dispatch, _getState, {events}) =>
        events.emit('server_version_changed', version);

/**
 * Handles the first event of each connection. Stores the time of the connection, and emits the server's version as
 * `server_version_changed`.
 */
export const handleHelloEvent: EventHandler<'hello'> =
    ({data}) =>
    (_dispatch, getState) => {
        const version = semverFromServerVersion(data.server_version);
        return [
            // The server sends events from now on, so this is the time of the connection.
            {type: 'WEBSOCKET_CLOSED', timestamp: getState().websocket.lastDisconnectAt},
            {type: 'WEBSOCKET_SUCCESS', timestamp: Date.now()},
            ...(version ? [reportVersion(version)] : []),
        ];
    };

/** Stores the configuration, and emits `config_changed`. */
export const handleConfigChangedEvent: EventHandler<'config_changed'> = ({data: {config}}) => [
    {type: 'CLIENT_CONFIG_RECEIVED', data: config},
    (_dispatch, _getState, {events}) => events.emit('config_changed', config),
];

/** Stores the dialog to open. An event without a dialog stores an empty one, which doesn't open. */
export const handleOpenDialogEvent: EventHandler<'open_dialog'> = ({data}) => [
    {type: 'RECEIVED_DIALOG', data: data.dialog ?? ({} as InteractiveDialogRecord)},
];

/** Stores a group, also as one of the signed-in user's groups. */
export const handleGroupUpdatedEvent: EventHandler<'received_group'> = ({data: {group}}) => [
    {type: 'RECEIVED_GROUP', data: group},
    {type: 'RECEIVED_MY_GROUPS', data: [group]},
];

/** Loads the commands and buttons of apps again for the current channel and the open thread. */
export const handleRefreshAppsBindings: EventHandler<'custom_com.halvane.apps_refresh_bindings'> =
    () => (_dispatch, getState) => {
        const state = getState();
        if (!appsEnabled(state)) {
            return [];
        }
        const userId = getCurrentUserId(state);
        const threadChannelId = getThreadAppsBindingsChannelId(state);
        const refreshes: EventActions = [startLoad(appBindings(userId, getCurrentChannelId(state)))];
        if (threadChannelId) {
            refreshes.push(fetchThreadAppBindings(userId, threadChannelId));
        }
        return refreshes;
    };
