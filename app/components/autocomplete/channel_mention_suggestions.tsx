import {autocompleteChannelsForSearch} from '@/actions/channels/browse_channels';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {ChannelIcon} from '@/components/channels/channel_icon';
import {BotTag, GuestTag} from '@/components/kit/tag';
import type {MessageId} from '@/i18n/messages';
import {isArchivedChannel, isConversation, isOpenChannel} from '@/model/channels/channels';
import type {ChannelView} from '@/model/channels/types';
import {CHANNEL_MENTION_REGEX, CHANNEL_MENTION_SEARCH_REGEX, completeWord, getMatchTerm} from '@/model/completion';
import {isGuest} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {canViewArchivedChannels, joinablePublicChannels} from '@/store/selectors/channels/channel_browsing';
import {getMyChannels} from '@/store/selectors/channels/channel_lists';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import styles from './autocomplete.module.css';
import type {Section, Source} from './source';

const getTeammate = (state: GlobalState, {teammate_id}: ChannelView) =>
    teammate_id ? getUser(state, teammate_id) : undefined;

/** Conversations are called by their people. */
const getPeople = (state: GlobalState, channel: ChannelView): string =>
    getTeammate(state, channel)?.username ?? channel.display_name;

function ConversationName({channel}: {channel: ChannelView}) {
    const people = useSelector(state => getPeople(state, channel));
    const teammate = useSelector(state => getTeammate(state, channel));
    return (
        <>
            @{people} {teammate?.is_bot && <BotTag />}
            {teammate && isGuest(teammate.roles) && <GuestTag />}
        </>
    );
}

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

const begins = ({name, display_name}: ChannelView, term: string): boolean =>
    [name, display_name].some(text => text.toLowerCase().startsWith(term));

const withoutSpaces = (text: string): string => text.replace(/\s/g, '');

const links = (title: MessageId, items: ChannelView[], isLoading?: boolean): Section<ChannelView> => ({
    title,
    items,
    isLoading,
    row: channelRow,
    complete:
        (written, {name}) =>
        () =>
            completeWord(CHANNEL_MENTION_REGEX, written, `~${name}`),
});

const findLinks = (state: GlobalState, term: string, isLoading: boolean): Section[] => [
    links(
        'suggestion.mention.channels',
        getMyChannels(state).filter(channel => !isConversation(channel) && begins(channel, term)),
    ),
    links(
        'suggestion.mention.morechannels',
        joinablePublicChannels(state).filter(channel => begins(channel, term)),
        isLoading,
    ),
];

type Ask = (term: string) => Thunk<Promise<unknown>>;

const askForChannels: Ask = term => (dispatch, getState) =>
    dispatch(autocompleteChannelsForSearch(getCurrentTeamId(getState()), term));

/** Looks among the stored channels at once, and again with each answer that may have told of others. */
const suggestBy =
    (
        find: (state: GlobalState, term: string, isLoading: boolean) => Section[],
        ...questions: Ask[]
    ): Source['suggest'] =>
    term =>
        async function* (dispatch, getState) {
            yield find(getState(), term, true);
            const answers = questions.map(ask => dispatch(ask(term)));
            for (const [index, answer] of answers.entries()) {
                await answer;
                yield find(getState(), term, index < answers.length - 1);
            }
        };

/** Channels, after a "~" in a message. */
export const channelMentionSuggestions: Source = {
    testID: 'channel_mention_suggestion.list',
    completesOnEnter: true,
    match: ({before}) => getMatchTerm(CHANNEL_MENTION_REGEX, before),
    suggest: suggestBy(findLinks, askForChannels),
};

const places = (title: MessageId, items: ChannelView[], isLoading?: boolean): Section<ChannelView> => ({
    title,
    items,
    isLoading,
    row: channelRow,
    complete: (written, channel) => (_dispatch, getState) => {
        const name = isConversation(channel) ? `@${withoutSpaces(getPeople(getState(), channel))}` : channel.name;
        const flag = written.before.includes('in:') ? 'in:' : 'channel:';
        return completeWord(CHANNEL_MENTION_SEARCH_REGEX, written, `${flag} ${name}`);
    },
});

function findPlaces(state: GlobalState, term: string, isLoading: boolean): Section[] {
    const showsArchived = canViewArchivedChannels(state);
    const mine = getMyChannels(state);
    const ofTeam = mine.filter(
        channel => !isConversation(channel) && (showsArchived || !isArchivedChannel(channel)) && begins(channel, term),
    );
    const people = term.replace(/^@/, '');
    const conversations = mine.filter(
        channel =>
            isConversation(channel) &&
            [getPeople(state, channel), channel.display_name].some(
                names => names && withoutSpaces(names).toLowerCase().startsWith(people),
            ),
    );
    return [
        places('suggestion.search.public', ofTeam.filter(isOpenChannel)),
        places(
            'suggestion.search.private',
            ofTeam.filter(channel => !isOpenChannel(channel)),
        ),
        places('suggestion.search.direct', conversations, isLoading),
    ];
}

/** Who is not known has no name to be found by. */
const askForTeammates: Ask = () => (dispatch, getState) =>
    dispatch(getMissingProfilesByIds(getMyChannels(getState()).flatMap(({teammate_id}) => teammate_id ?? [])));

/** Channels and conversations, after "in:" in a search. */
export const searchedChannelSuggestions: Source = {
    testID: 'channel_mention_suggestion.list',
    match: ({before}) => getMatchTerm(CHANNEL_MENTION_SEARCH_REGEX, before),
    suggest: suggestBy(findPlaces, askForChannels, askForTeammates),
};
