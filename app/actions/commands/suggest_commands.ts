import {getAutocompleteCommands, getCommandAutocompleteSuggestions} from '@/actions/commands/commands';
import {AppCommandParser} from '@/apps/commands/app_command_parser';
import type {CommandPlace} from '@/apps/commands/command_place';
import {createSuggestion} from '@/apps/commands/create_suggestion';
import type {CommandSuggestion} from '@/model/integrations';
import {isPermanentError} from '@/model/server_error';
import {perServices} from '@/services';
import {appsEnabled} from '@/store/selectors/apps';
import {getAllCommands, getAutocompleteCommandsList} from '@/store/selectors/commands';
import type {Thunk} from '@/store/store';

/** Commands that are not suggested, because the app offers them elsewhere. */
const HIDDEN_COMMANDS = new Set(
    `collapse expand join open leave logout msg grpmsg rename invite_people shortcuts search help settings remove`.split(
        ' ',
    ),
);

/** The list of commands is fetched again after this time. */
const MAX_AGE_MS = 300_000;

/** Team id to the time of the last request for its commands. */
const getFetchTimes = perServices('command fetch times', () => new Map<string, number>());

const findCommands =
    (line: string, teamId: string): Thunk<CommandSuggestion[]> =>
    (_dispatch, getState) => {
        const word = line.slice(1);
        return getAutocompleteCommandsList(getState(), teamId)
            .filter(
                ({trigger, display_name}) =>
                    !HIDDEN_COMMANDS.has(trigger) && [trigger, display_name].some(name => name.startsWith(word)),
            )
            .map(command =>
                createSuggestion({
                    Complete: command.trigger,
                    Suggestion: `/${command.trigger}`,
                    Hint: command.auto_complete_hint,
                    Description: command.auto_complete_desc,
                    IconData: command.icon_url || command.autocomplete_icon_data,
                }),
            );
    };

/** The commands of the server and of apps that start with the typed text. */
const findAllCommands =
    (line: string, place: CommandPlace): Thunk<CommandSuggestion[]> =>
    (dispatch, getState) => {
        const appCommands = appsEnabled(getState())
            ? new AppCommandParser({dispatch, getState}, place).getSuggestionsBase(line)
            : [];
        return [...appCommands, ...dispatch(findCommands(line, place.teamId))].sort(
            (a, b) => Number(a.Suggestion > b.Suggestion) - Number(a.Suggestion < b.Suggestion),
        );
    };

/** Drops the second of two suggestions that differ only in the leading slash. */
const withoutDuplicates = (suggestions: CommandSuggestion[]): CommandSuggestion[] => {
    const seen = new Set<string>();
    return suggestions.filter(({Complete}) => {
        const isNew = !seen.has(`/${Complete}`);
        seen.add(Complete);
        return isNew;
    });
};

/**
 * Suggests commands while the first word is typed, and then the arguments that the server suggests. Leaves out commands
 * that the app offers elsewhere, such as "/join". Yields the stored commands at once, and again after outdated ones
 * were reloaded.
 */
export const suggestCommands = (line: string, place: CommandPlace): Thunk<AsyncGenerator<CommandSuggestion[]>> =>
    async function* (dispatch, getState, services) {
        const {channelId, teamId, rootId} = place;
        if (line.includes(' ')) {
            const args = {channel_id: channelId, team_id: teamId, ...(rootId && {root_id: rootId})};
            const {data} = await dispatch(getCommandAutocompleteSuggestions(line, teamId, args));
            yield withoutDuplicates(data ?? []);
            return;
        }
        const isKnown = Object.keys(getAllCommands(getState())).length > 0;
        if (isKnown) {
            yield dispatch(findAllCommands(line, place));
        }
        const times = getFetchTimes(services);
        if (!isKnown) {
            // The store was cleared, so it lacks the commands of other teams as well.
            times.clear();
        }
        if (Date.now() - (times.get(teamId) ?? 0) > MAX_AGE_MS) {
            times.set(teamId, Date.now());
            const {error} = await dispatch(getAutocompleteCommands(teamId));
            if (error && !isPermanentError(error)) {
                times.delete(teamId);
            }
            yield dispatch(findAllCommands(line, place));
        }
    };
