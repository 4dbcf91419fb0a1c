/*
 * Turns the server's role events into store actions, with one handler for both added and updated
 * roles.
 */
import type {EventHandler} from './event_types';

export const handleRoleAddedEvent: EventHandler<'role_added' | 'role_updated'> = ({data}) => [
    {type: 'RECEIVED_ROLE', data: data.role},
];

export const handleRoleUpdatedEvent = handleRoleAddedEvent;

export const handleRoleRemovedEvent: EventHandler<'role_removed'> = ({data}) => [
    {type: 'ROLE_DELETED', data: data.role},
];
