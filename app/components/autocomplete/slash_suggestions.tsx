/*
 * Suggests commands and their arguments for a text that starts with a slash. One source asks the
 * parser for app commands, the other runs `suggestCommands`, and both share the matching, the rows
 * and the completion. A chosen suggestion replaces the whole text and asks for the next
 * suggestions, so a command is built up step by step.
 */
import {useState} from 'react';
import {suggestCommands} from '@/actions/commands/suggest_commands';
import {analytics} from '@/analytics';
import {AppCommandParser} from '@/apps/commands/app_command_parser';
import type {CommandPlace} from '@/apps/commands/command_place';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {COMMAND_SUGGESTION_CHANNEL, COMMAND_SUGGESTION_ERROR, COMMAND_SUGGESTION_USER} from '@/model/apps/constants';
import type {Completion} from '@/model/completion';
import type {CommandSuggestion} from '@/model/integrations';
import {appsEnabled} from '@/store/selectors/apps';
import {getChannel, getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {userRow} from './at_mention_suggestions';
import styles from './autocomplete.module.css';
import {channelRow} from './channel_mention_suggestions';
import type {MessagePlace, Section, Source} from './source';

/** The icon of a command, from a URL or a data URL. An `img` element never runs scripts that an SVG may contain. */
function CommandIcon({icon = ''}: {icon?: string}) {
    // Stays true for the life of the component. `commandRow` uses the icon as the key, so a
    // different icon starts afresh.
    const [isBroken, setBroken] = useState(false);
    // This value is a marker rather than a URL, so it is checked before the pattern below.
    if (icon === COMMAND_SUGGESTION_ERROR) {
        return <OrvicIcon name="alert-circle-outline" />;
    }
    return /^(https?|data):/.test(icon) && !isBroken ? (
        <img className={styles.commandIcon} src={icon} alt="" onError={() => setBroken(true)} />
    ) : (
        <OrvicIcon name="slash-forward-box-outline" />
    );
}

function commandRow({Complete, Suggestion, Hint, Description, IconData}: CommandSuggestion) {
    // Without a space in `Complete`, the command itself is still being chosen, and "/away" is
    // shown as "away". Later suggestions are arguments, in which a leading slash has to stay.
    const name = Complete.includes(' ') ? Suggestion : Suggestion.replace(/^\//, '');
    return {
        leading: <CommandIcon key={IconData} icon={IconData} />,
        title: [name, Hint].filter(Boolean).join(' '),
        description: Description && <span className="line">{Description}</span>,
    };
}

/** Adds a space after the command, so that its arguments are suggested next. */
const complete = (Complete: string): Completion => {
    // `Complete` comes without the slash: "away" gives "/away " with the cursor at 6.
    const text = `/${Complete} `;
    analytics.trackCommand('complete_suggestion', text);
    return {text, cursor: text.length, suggestsNext: true};
};

/**
 * `row` is a new function for each section, so `Suggestion` renders its rows again with the
 * `state` given here.
 */
const section = (state: GlobalState, items: CommandSuggestion[]): Section<CommandSuggestion> => ({
    items,
    row: suggestion => {
        const {type, item = ''} = suggestion;
        const user = type === COMMAND_SUGGESTION_USER && getUser(state, item);
        const channel = type === COMMAND_SUGGESTION_CHANNEL && getChannel(state, item);
        if (user) {
            return userRow(user);
        }
        // A user or channel that isn't in the store is shown as a plain command row.
        return channel ? channelRow(channel) : commandRow(suggestion);
    },
    complete:
        (_textAtCursor, {Complete}) =>
        () =>
            complete(Complete),
});

const matchLine: Source['match'] = ({before, after}, {rootId}) => {
    // Includes the text after the cursor, because the completion replaces all of it.
    const line = before + after;
    // An empty `rootId` is a new message outside of threads and passes. "/away" matches, but
    // "//away" and " /away" don't.
    return rootId !== undefined && /^\/(?!\/)/.test(line) ? line : null;
};

const getPlace = (state: GlobalState, {channelId = '', rootId = ''}: MessagePlace): CommandPlace => ({
    channelId,
    teamId: getTeamIdOfChannel(state, channelId),
    rootId,
});

/** Suggests the arguments for a command of an app. */
export const appSlashSuggestions: Source = {
    testID: 'app_slash_suggestion.list',
    isExclusive: true,
    match: matchLine,
    suggest: (line, place) =>
        async function* (dispatch, getState) {
            const parser = new AppCommandParser({dispatch, getState}, getPlace(getState(), place));
            const isAppCommand = appsEnabled(getState()) && parser.isAppCommand(line);
            const suggestions = isAppCommand ? await parser.getSuggestions(line) : [];
            // For other lines this yields an empty section, which leaves room for the sources that
            // follow.
            yield [section(getState(), suggestions)];
        },
};

/** Suggests commands after a "/" at the start of a new message, and then their arguments. */
export const slashSuggestions: Source = {
    testID: 'slash_suggestion.list',
    match: matchLine,
    suggest: (line, place, typingEnd) =>
        async function* (dispatch, getState) {
            for await (const suggestions of dispatch(suggestCommands(line, getPlace(getState(), place)))) {
                yield [section(getState(), suggestions)];
                // The first batch shows at once. The loop asks for the next one only after this
                // wait, so it isn't requested while the user types.
                await typingEnd;
            }
        },
};
