import {ensureLoaded} from '@/actions/loads';
import {autocompleteUsers, firstMembers} from '@/actions/users/profiles';
import {ChannelIcon} from '@/components/channels/channel_icon';
import {BotTag, GuestTag} from '@/components/kit/tag';
import {findByTypedName} from '@/components/markdown/inline/typed_names';
import {IntlText} from '@/components/text/intl_text';
import {CustomStatusEmoji} from '@/components/users/custom_status_emoji';
import {ProfilePicture} from '@/components/users/profile_picture';
import type {MessageId} from '@/i18n/messages';
import {
    AT_MENTION_REGEX,
    AT_MENTION_SEARCH_REGEX,
    completeWord,
    getMatchTermForAtMention,
    type TextAtCursor,
} from '@/model/completion';
import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import type {UserRecord} from '@/model/users/types';
import {getFullName, isGuest, isShared, sortByUsername} from '@/model/users/users';
import {useSelector} from '@/store/react';
import {getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {getSendContext} from '@/store/selectors/drafts';
import {filterGroupsMatchingTerm} from '@/store/selectors/users/groups';
import {
    getProfilesInCurrentTeam,
    makeGetProfilesInChannel,
    makeGetProfilesNotInChannel,
} from '@/store/selectors/users/profiles';
import {getUserByUsername} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {escapeRegex} from '@/utils/escape_regex';
import {foldName} from '@/utils/fold_case';
import {groupBy, union} from '@/utils/records';
import styles from './autocomplete.module.css';
import type {Section, Source} from './source';

/** Returns the names to show beside the username. The current user's own nickname is left out. */
function getNames(user: UserRecord, isMe: boolean, showsFullName: boolean): string {
    const nickname = isMe ? '' : user.nickname;
    return showsFullName ? [getFullName(user), nickname && `(${nickname})`].filter(Boolean).join(' ') : nickname;
}

function UserNames({user}: {user: UserRecord}) {
    const isMe = useSelector(getCurrentUserId) === user.id;
    const showsFullName = useSelector(state => getConfig(state).ShowFullName === 'true');
    const names = getNames(user, isMe, showsFullName);
    return (
        <span data-testid="at_mention_item.text">
            {user.is_bot && <BotTag />}
            {isGuest(user.roles) && <GuestTag />} {names && <span data-testid="at_mention_item.name">{names}</span>}{' '}
            <span className={styles.handle} data-testid="at_mention_item.username">
                {isMe && <IntlText id="suggestion.mention.you" />} @{user.username}
            </span>
        </span>
    );
}

/** Returns the props for the row of a suggested user. */
export const userRow = (user: UserRecord) => ({
    leading: <ProfilePicture userId={user.id} size={24} showStatus={false} testID="at_mention_item.profile_picture" />,
    title: <UserNames user={user} />,
    trailing: (
        <span className="row-after">
            {!user.is_bot && <CustomStatusEmoji userID={user.id} />}
            {isShared(user) && <ChannelIcon type="D" shared />}
        </span>
    ),
    testID: `autocomplete.at_mention.item.${user.id}`,
});

const complete = (textAtCursor: TextAtCursor, handle: string) => () =>
    completeWord(AT_MENTION_REGEX, textAtCursor, `@${handle}`);

const users = (title: MessageId, items: UserRecord[]): Section<UserRecord> => ({
    title,
    items,
    row: userRow,
    complete: (textAtCursor, {username}) => complete(textAtCursor, username),
});

const groups = (items: GroupRecord[]): Section<GroupRecord> => ({
    title: 'suggestion.mention.groups',
    items,
    row: ({name}) => ({
        icon: 'account-multiple-outline',
        title: (
            <>
                @{name} <span className={styles.handle}>- {name}</span>
            </>
        ),
    }),
    complete: (textAtCursor, {name}) => complete(textAtCursor, name),
});

type ChannelWideMention = 'all' | 'channel' | 'here';

const channelWideMentions = (items: readonly ChannelWideMention[]): Section<ChannelWideMention> => ({
    title: 'suggestion.mention.special',
    items,
    row: handle => ({
        icon: 'account-multiple-outline',
        title: (
            <>
                @{handle}{' '}
                <span className={styles.handle}>
                    - <IntlText id={`suggestion.mention.${handle}` as const} />
                </span>
            </>
        ),
    }),
    complete,
});

const searchTexts = new WeakMap<UserRecord, string>();

/** Returns the folded names of a user, one per line, with the username first. */
function getSearchText(user: UserRecord): string {
    let text = searchTexts.get(user);
    if (text === undefined) {
        const mailbox = user.email?.replace(/@.*/, '');
        text = foldName([user.username, mailbox, getFullName(user), user.nickname].join('\n'));
        searchTexts.set(user, text);
    }
    return text;
}

/** Matches the search text of users with a word that begins with the term. */
const wordPattern = (term: string): RegExp => new RegExp(String.raw`(?:^|[\s._-])${escapeRegex(foldName(term))}`);

/**
 * Finds users whose username, email, full name or nickname contains a term. Only a term with an "@" can match the domain
 * of an email, which many users share.
 *
 * Users whose username begins with the term come first, because Enter chooses the first suggestion. Next are users with
 * another word that begins with the term, such as the last name.
 */
function findByTerm(people: UserRecord[], typed: string): UserRecord[] {
    const term = foldName(typed);
    const found = people.filter(
        user => getSearchText(user).includes(term) || (term.includes('@') && foldName(user.email ?? '').includes(term)),
    );
    const wordStart = wordPattern(typed);
    const places = groupBy(found, user => {
        const text = getSearchText(user);
        return text.startsWith(term) ? 'first word' : wordStart.test(text) ? 'later word' : 'inside';
    });
    return (['first word', 'later word', 'inside'] as const).flatMap(place => places.get(place) ?? []);
}

const getMembers = makeGetProfilesInChannel();
const getOthers = makeGetProfilesNotInChannel();

function findMentions(state: GlobalState, channelId: string, term: string): Section[] {
    const {mayMentionChannel, groups: known} = getSendContext(state, {channelId});
    const channelWide = mayMentionChannel ? General.SPECIAL_MENTIONS : [];
    // After a complete mention, the term goes on with the rest of the sentence, as in "ben, see you".
    const [firstWord = ''] = /^[\w.-]+/.exec(term) ?? [];
    const typed = findByTypedName<unknown>(
        firstWord,
        /[._-]$/,
        name => getUserByUsername(state, name) ?? known.get(`@${name}`) ?? channelWide.find(word => word === name),
    );
    const members = users('suggestion.mention.members', findByTerm(getMembers(state, channelId, true), term));
    const others = users('suggestion.mention.nonmembers', findByTerm(getOthers(state, channelId, true), term));
    const ofGroups = groups(filterGroupsMatchingTerm([...known.values()], term));
    const matching = channelWide.filter(word => word.startsWith(term));
    const ofChannel = channelWideMentions(matching.length ? union(matching, channelWide) : []);

    // Enter chooses the first suggestion: a user whose name begins with the term, or else a group or the whole channel.
    const wordStart = wordPattern(term);
    const first: Section | undefined =
        [members, others].find(({items: [user]}) => user && wordStart.test(getSearchText(user))) ??
        [ofGroups, ofChannel].find(({items}) => items.length > 0);
    return union<Section>(first ? [first] : [], [members, ofGroups, ofChannel, others]).map(section => ({
        ...section,
        typed,
    }));
}

/** Suggests users, groups and words such as "channel" after an "@" in a message. */
export const atMentionSuggestions: Source = {
    testID: 'at_mention_suggestion.list',
    // In "coffee @ costa", no name follows directly.
    completesOnEnter: /^\S/,
    match: ({before}) => getMatchTermForAtMention(before),
    suggest: (term, place, typingEnd) =>
        async function* (dispatch, getState) {
            const channelId = place.channelId ?? getCurrentChannelId(getState());
            const find = () => findMentions(getState(), channelId, term);
            yield find();
            const members = place.channelId && dispatch(ensureLoaded(firstMembers(place.channelId)));
            if (members) {
                // Quick typists choose a name before the server is searched. Once they have stopped typing, they may be
                // aiming at a suggestion, so members who arrive later wait for the result of the search.
                await Promise.race([members, typingEnd]);
                yield find();
            }
            await typingEnd;
            await dispatch(autocompleteUsers(term, getTeamIdOfChannel(getState(), channelId), channelId));
            yield find();
        },
};

function findTeammates(state: GlobalState, term: string): Section[] {
    const me = getCurrentUser(state);
    const members = getProfilesInCurrentTeam(state);
    const all = me && !members.includes(me) ? [...members, me].sort(sortByUsername) : members;
    const items = findByTerm(all, term);
    const section: Section<UserRecord> = {
        title: 'mobile.suggestion.members',
        items,
        typed: items.find(({username}) => username === term.toLowerCase()),
        row: userRow,
        complete:
            (textAtCursor, {username}) =>
            () =>
                completeWord(AT_MENTION_SEARCH_REGEX, textAtCursor, `from: ${username}`),
    };
    return [section];
}

/** Suggests the members of the current team after "from:" in a search. */
export const authorSuggestions: Source = {
    testID: 'at_mention_suggestion.list',
    completesOnEnter: /./,
    match: ({before}) => getMatchTermForAtMention(before, true),
    suggest: (term, _place, typingEnd) =>
        async function* (dispatch, getState) {
            yield findTeammates(getState(), term);
            await typingEnd;
            await dispatch(autocompleteUsers(term, getCurrentTeamId(getState())));
            yield findTeammates(getState(), term);
        },
};
