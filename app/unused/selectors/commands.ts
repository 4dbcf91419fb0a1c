import type {CommandSuggestion} from '@/model/integrations';
import type {GlobalState} from '@/store/state';

/** The server's latest suggestions for the command line that the user is typing. */
export const getCommandAutocompleteSuggestionsList = (state: GlobalState): CommandSuggestion[] =>
    state.entities.integrations.commandAutocompleteSuggestions;
