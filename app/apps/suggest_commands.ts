/*
 * Offers completions for a line that starts with a slash, as a series of lists in which a later
 * one replaces an earlier one. Until the line has a space, names are matched against the commands
 * in the store and, if apps are enabled, those of the app command parser. After a space the server
 * alone answers. The time of each team's last request decides whether the stored commands are
 * loaded again.
 */
import {getAutocompleteCommands, getCommandAutocompleteSuggestions} from '@/actions/integrations/commands';
import type {CommandSuggestion} from '@/model/integrations';
import {perServices} from '@/services';
import {appsEnabled} from '@/store/selectors/apps';
import type {Thunk} from '@/store/store';
import {AppCommandParser} from './commands/app_command_parser';
import type {CommandPlace} from './commands/command_place';
import {row} from './commands/suggestion_rows';

/** The app has other ways to these. */
const HIDDEN = new Set(
    `collapse expand join open leave logout msg grpmsg rename invite_people shortcuts search help settings remove`.split(
        ' ',
    ),
);

/** Commands seldom change. */
const LIFETIME = 300_000;
/**
 * Holds, by team id, when its commands were last requested, in milliseconds. A team without an
 * entry counts as asked at 0, so its commands are due at once.
 */
const askedAt = perServices(() => new Map<string, number>());

const findCommands =
    (line: string, {teamId}: CommandPlace): Thunk<CommandSuggestion[]> =>
    (_dispatch, getState) => {
        // Read on each dispatch, so a second run after a load sees the new commands.
        const {commands, systemCommands} = getState().entities.integrations;
        // "/jo" becomes "jo". A lone "/" becomes an empty word, with which every name begins, so
        // all commands that pass the other conditions are listed.
        const word = line.slice(1);
        return Object.values({...commands, ...systemCommands})
            .filter(
                ({auto_complete, team_id, trigger, display_name}) =>
                    auto_complete &&
                    (!team_id || team_id === teamId) &&
                    !HIDDEN.has(trigger) &&
                    [trigger, display_name].some(name => name.startsWith(word)),
            )
            .map(command =>
                row({
                    Complete: command.trigger,
                    Suggestion: `/${command.trigger}`,
                    Hint: command.auto_complete_hint,
                    Description: command.auto_complete_desc,
                    IconData: command.icon_url || command.autocomplete_icon_data,
                }),
            );
    };

/** The commands of the server and of apps that begin with what was typed. */
const findAllCommands =
    (line: string, place: CommandPlace): Thunk<CommandSuggestion[]> =>
    (dispatch, getState) => {
        const ofApps = appsEnabled(getState())
            ? new AppCommandParser({dispatch, getState}, place).getSuggestionsBase(line)
            : [];
        // The subtraction gives -1, 0 or 1. Upper case sorts before lower case, and equal names
        // keep their order, with those of apps first.
        return [...ofApps, ...dispatch(findCommands(line, place))].sort(
            (a, b) => Number(a.Suggestion > b.Suggestion) - Number(a.Suggestion < b.Suggestion),
        );
    };

/** A server may give a command with and without its slash. */
const withoutCopies = (suggestions: CommandSuggestion[]): CommandSuggestion[] => {
    const given = new Set<string>();
    return suggestions.filter(({Complete}) => {
        // After "/jira", a later "jira" is looked up as "/jira", found and dropped.
        const isNew = !given.has(`/${Complete}`);
        given.add(Complete);
        return isNew;
    });
};

/** How a line that begins with a slash may go on: with a command's name, then with what its server says. */
export const suggestCommands = (line: string, place: CommandPlace): Thunk<AsyncGenerator<CommandSuggestion[]>> =>
    async function* (dispatch, getState, services) {
        const {channelId, teamId, rootId} = place;
        if (line.includes(' ')) {
            const args = {channel_id: channelId, team_id: teamId, ...(rootId && {root_id: rootId})};
            const {data} = await dispatch(getCommandAutocompleteSuggestions(line, teamId, args));
            yield withoutCopies(data ?? []);
            return;
        }
        const {commands, systemCommands} = getState().entities.integrations;
        const isKnown = Object.keys({...commands, ...systemCommands}).length > 0;
        // With an empty store nothing is yielded yet; the first list then comes after the load.
        if (isKnown) {
            yield dispatch(findAllCommands(line, place));
        }
        const times = askedAt(services);
        if (!isKnown || Date.now() - (times.get(teamId) ?? 0) > LIFETIME) {
            // Set before the wait, so that typing on during a reload does not request the commands
            // again.
            times.set(teamId, Date.now());
            await dispatch(getAutocompleteCommands(teamId));
            yield dispatch(findAllCommands(line, place));
        }
    };
