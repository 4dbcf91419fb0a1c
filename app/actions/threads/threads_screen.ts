import type {Action} from '@/store/actions';

/** Stores that the screen with the followed threads of the team is open. */
export const handleViewingGlobalThreadsScreen = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_SCREEN'});
export const handleNotViewingGlobalThreadsScreen = (): Action => ({type: 'NOT_VIEWING_GLOBAL_THREADS_SCREEN'});

/** Stores that the screen with the followed threads lists only unread ones. */
export const handleViewingGlobalThreadsUnreads = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_UNREADS'});
export const handleViewingGlobalThreadsAll = (): Action => ({type: 'VIEWING_GLOBAL_THREADS_ALL'});
