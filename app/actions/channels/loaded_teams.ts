import {perServices} from '@/services';

/**
 * The ids of the teams whose stored channels are up to date: they were loaded since the app started, and since it last
 * missed events. Each team's load includes the direct and group channels.
 */
export const loadedTeamsOf = perServices('loaded teams', () => new Set<string>());
