import type {CommandRecord} from '@/model/integrations';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';
import {createSelector} from './create_selector';
import {getCurrentTeamId} from './current';

/** Custom commands by their ids. */
export const getCommands = (state: GlobalState): ById<CommandRecord> => state.entities.integrations.commands;

/** The server's built-in commands by their triggers. */
export const getSystemCommands = (state: GlobalState): ById<CommandRecord> =>
    state.entities.integrations.systemCommands;

export const getAllCommands = createSelector(
    [getCommands, getSystemCommands],
    (commands, systemCommands): ById<CommandRecord> => ({...commands, ...systemCommands}),
);

/** The commands of a team, by default the current one, to suggest while the user types, sorted by name. */
export const getAutocompleteCommandsList = createSelector(
    [getAllCommands, (state: GlobalState, teamId = getCurrentTeamId(state)) => teamId],
    (commands, teamId): CommandRecord[] =>
        Object.values(commands)
            .filter(({auto_complete, team_id}) => auto_complete && (!team_id || team_id === teamId))
            .sort((a, b) => a.display_name.localeCompare(b.display_name)),
);
