import {createCallContext} from '@/model/apps/calls';
import {AppBindingLocations} from '@/model/apps/constants';
import type {AppBindingRecord, AppContext} from '@/model/apps/types';
import {
    getThreadAppsBindingsChannelId,
    makeAppBindingsSelector,
    makeRHSAppBindingSelector,
} from '@/store/selectors/apps';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** The channel or thread in which a command is typed. */
export interface CommandPlace {
    channelId: string;
    teamId: string;
    /** The root post of the thread, or empty in the channel itself. */
    rootId: string;
}

const getChannelBindings = makeAppBindingsSelector(AppBindingLocations.COMMAND);
const getThreadBindings = makeRHSAppBindingSelector(AppBindingLocations.COMMAND);

/**
 * Whether the thread in which the command is typed has command bindings of its own. They are loaded only for a thread
 * of another channel than the current one.
 */
export const hasThreadBindings = (state: GlobalState, {channelId, rootId}: CommandPlace): boolean =>
    rootId !== '' && getThreadAppsBindingsChannelId(state) === channelId;

/** Returns the slash commands that apps provide in this place. */
export const getCommandBindings = (state: GlobalState, place: CommandPlace): AppBindingRecord[] =>
    hasThreadBindings(state, place) ? getThreadBindings(state) : getChannelBindings(state);

/** Returns the data that tells an app which command was used, and where. */
export function getAppContext(state: GlobalState, place: CommandPlace, binding: AppBindingRecord): AppContext {
    const channel = getAllChannels(state)[place.channelId];
    return createCallContext(binding, {
        channel_id: channel?.id,
        team_id: channel && (channel.team_id || getCurrentTeamId(state)),
        root_id: place.rootId,
    });
}
