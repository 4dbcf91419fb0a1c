/*
 * Suggests channels for mentions in messages and for the channel filters of a search. Both sources
 * run through `suggestStored`, which builds sections from the store, waits for the end of typing,
 * sends the requests and builds the sections again after each response. The responses themselves
 * aren't read: they matter only through what they change in the store. The sections share their
 * rows and the check for a fully typed name, and differ in the text that they insert.
 */
import {autocompleteChannelsForSearch} from '@/actions/channels/browse_channels';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {ChannelIcon} from '@/components/channels/channel_icon';
import {BotTag, GuestTag} from '@/components/kit/tag';
import type {MessageId} from '@/i18n/messages';
import {sortChannelsByDisplayName} from '@/model/channels/channel_order';
import {filterChannelsMatchingTerm, isArchivedChannel, isConversation, isOpenChannel} from '@/model/channels/channels';
import type {ChannelRecord, ChannelView} from '@/model/channels/types';
import {
    CHANNEL_MENTION_REGEX,
    CHANNEL_MENTION_SEARCH_REGEX,
    completeWord,
    getMatchTermForChannelMention,
} from '@/model/completion';
import {isGuest} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getChannelsNameMapInTeam, getMyChannels} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember, getStoredChannel, getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {foldName} from '@/utils/fold_case';
import styles from './autocomplete.module.css';
import type {Section, Source} from './source';

/**
 * Undefined for a channel without a `teammate_id`, and also while the store lacks that user.
 * `getConversationName` then falls back to the stored display name.
 */
const getTeammate = (state: GlobalState, {teammate_id}: ChannelView) =>
    teammate_id ? getUser(state, teammate_id) : undefined;

/** The name of a direct or group channel in a search: the usernames of its members, which the server compares. */
const getConversationName = (state: GlobalState, channel: ChannelView): string =>
    getTeammate(state, channel)?.username ?? getStoredChannel(state, channel.id)?.display_name ?? '';

/**
 * Reads the store itself, because `Suggestion` skips rendering while its item and `row` stay the
 * same. A username that arrives later still appears this way.
 */
function ConversationName({channel}: {channel: ChannelView}) {
    const name = useSelector(state => getConversationName(state, channel));
    const teammate = useSelector(state => getTeammate(state, channel));
    return (
        <>
            @{name} {teammate?.is_bot && <BotTag />}
            {teammate && isGuest(teammate.roles) && <GuestTag />}
        </>
    );
}

/** Returns the props for the row of a suggested channel. */
export const channelRow = (channel: ChannelView) => ({
    leading: isConversation(channel) ? undefined : <ChannelIcon type={channel.type} shared={Boolean(channel.shared)} />,
    title: isConversation(channel) ? (
        <ConversationName channel={channel} />
    ) : (
        <>
            {channel.display_name} <span className={styles.handle}>~{channel.name}</span>
        </>
    ),
    testID: `autocomplete.channel_mention.item.${channel.id}`,
});

/**
 * A filter value in a search ends at a space, so "anna, ben" has to become "anna,ben".
 */
const removeSpaces = (text: string): string => text.replace(/\s/g, '');

/** Returns a function that creates a section of channels. `typedName` is the name that may be typed in full. */
const channelSection =
    (complete: Section<ChannelView>['complete']) =>
    (title: MessageId, items: ChannelView[], typedName: string, isLoading?: boolean): Section<ChannelView> => ({
        title,
        items,
        isLoading,
        typed: items.find(({name}) => name === typedName),
        row: channelRow,
        complete,
    });

/**
 * Inserts the channel's `name` rather than its display name. It is also what `typed` compares with
 * the term.
 */
const mentionSection = channelSection(
    (textAtCursor, {name}) =>
        () =>
            completeWord(CHANNEL_MENTION_REGEX, textAtCursor, `~${name}`),
);

function findMentionedChannels(state: GlobalState, term: string, isLoading: boolean, teamId: string): Section[] {
    const locale = getCurrentUserLocale(state);
    const found = filterChannelsMatchingTerm(Object.values(getChannelsNameMapInTeam(state, teamId)), term).sort(
        (a, b) => sortChannelsByDisplayName(locale, a, b),
    );
    // Having a member record in the store is what counts as having joined.
    const isMine = ({id}: ChannelRecord) => getMyChannelMember(state, id) !== undefined;
    // Channels that are neither joined nor joinable, such as an archived one that the user isn't
    // in, appear in neither section. An archived channel that the user has joined stays in the
    // first.
    const isJoinable = (channel: ChannelRecord) =>
        !isMine(channel) && isOpenChannel(channel) && !isArchivedChannel(channel);
    // Only the second section gets `isLoading`, so its title and spinner show even before it has
    // rows, while an empty first section shows nothing.
    return [
        mentionSection('suggestion.mention.channels', found.filter(isMine), term),
        mentionSection('suggestion.mention.morechannels', found.filter(isJoinable), term, isLoading),
    ];
}

/**
 * The result is `unknown` because it is only awaited, never used.
 */
type ServerRequest = (term: string, teamId: string) => Thunk<Promise<unknown>>;

const requestChannels: ServerRequest = (term, teamId) => autocompleteChannelsForSearch(teamId, term);

/** Searches the stored channels at once, and again after each response of the server. */
const suggestStored =
    (
        find: (state: GlobalState, term: string, isLoading: boolean, teamId: string) => Section[],
        ...requests: ServerRequest[]
    ): Source['suggest'] =>
    (term, {channelId = ''}, typingEnd) =>
        async function* (dispatch, getState) {
            // Read once, so that the requests and all later sections are for the same team,
            // whatever happens in the store during the waits.
            const teamId = getTeamIdOfChannel(getState(), channelId);
            yield find(getState(), term, true, teamId);
            // If another letter follows, the generator stays here, and this term causes no
            // request.
            await typingEnd;
            // All requests start before the first is awaited, so they run in parallel. Their
            // results are still shown in the order of the list.
            const responses = requests.map(request => dispatch(request(term, teamId)));
            for (const [index, response] of responses.entries()) {
                await response;
                // With two requests, the first response yields sections that are still loading,
                // and the second yields the final ones.
                yield find(getState(), term, index < responses.length - 1, teamId);
            }
        };

/** Suggests the team's channels after a "~" in a message: those of the user, and public ones that the user can join. */
export const channelMentionSuggestions: Source = {
    testID: 'channel_mention_suggestion.list',
    completesOnEnter: /^\S/,
    match: ({before}) => getMatchTermForChannelMention(before),
    suggest: suggestStored(findMentionedChannels, requestChannels),
};

/**
 * The store is read when the suggestion is chosen, so usernames that were loaded after the row was
 * created are used.
 */
const filterSection = channelSection((textAtCursor, channel) => (_dispatch, getState) => {
    const name = isConversation(channel) ? `@${removeSpaces(getConversationName(getState(), channel))}` : channel.name;
    const flag = textAtCursor.before.includes('in:') ? 'in:' : 'channel:';
    return completeWord(CHANNEL_MENTION_SEARCH_REGEX, textAtCursor, `${flag} ${name}`);
});

/**
 * Leaves out the team ID that `suggestStored` passes as a fourth argument, because the candidates
 * come from `getMyChannels`.
 */
function findFilterChannels(state: GlobalState, term: string, isLoading: boolean): Section[] {
    const showsArchived = canViewArchivedChannels(state);
    const myChannels = getMyChannels(state);
    const teamChannels = filterChannelsMatchingTerm(
        myChannels.filter(channel => !isConversation(channel) && (showsArchived || !isArchivedChannel(channel))),
        term,
    );
    // The compared names have no "@", but the inserted text does. Without this step, a
    // conversation would no longer match its own completed filter.
    const people = foldName(term).replace(/^@/, '');
    // Matches from the start of either name, with spaces removed because the term can't contain
    // them. An empty term matches each conversation that has a name.
    const conversations = myChannels.filter(
        channel =>
            isConversation(channel) &&
            [getConversationName(state, channel), channel.display_name].some(
                names => names && foldName(removeSpaces(names)).startsWith(people),
            ),
    );
    // `typed` needs an exact match with the channel's `name`, so "Town-Square" has to be
    // lowercased to count as "town-square".
    const typedName = term.toLowerCase();
    // Conversations were already removed from `teamChannels`, so whatever isn't open there belongs
    // in the private section.
    return [
        filterSection('suggestion.search.public', teamChannels.filter(isOpenChannel), typedName),
        filterSection(
            'suggestion.search.private',
            teamChannels.filter(channel => !isOpenChannel(channel)),
            typedName,
        ),
        // While it loads, a section without rows would show its title.
        filterSection('suggestion.search.direct', conversations, typedName, isLoading && conversations.length > 0),
    ];
}

/** Loads the other users of direct channels, because a channel is found by their usernames. */
const requestTeammates: ServerRequest = () => (dispatch, getState) =>
    dispatch(getMissingProfilesByIds(getMyChannels(getState()).flatMap(({teammate_id}) => teammate_id ?? [])));

/** Suggests the user's channels, including direct and group channels, after "in:" or "channel:" in a search. */
export const searchedChannelSuggestions: Source = {
    testID: 'channel_mention_suggestion.list',
    completesOnEnter: /./,
    match: ({before}) => getMatchTermForChannelMention(before, true),
    suggest: suggestStored(findFilterChannels, requestChannels, requestTeammates),
};
