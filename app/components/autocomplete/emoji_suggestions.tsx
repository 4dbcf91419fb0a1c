import {autocompleteCustomEmojis} from '@/actions/emojis/custom_emojis';
import {addReactionToLatestPost} from '@/actions/posts/react_to_post';
import {EmojiView} from '@/components/emoji_view';
import {completeWord, EMOJI_REGEX, getMatchTerm} from '@/model/completion';
import {searchEmojis} from '@/model/emojis/emoji_search';
import {compareEmojis, toCharacters} from '@/model/emojis/emojis';
import {getConfig} from '@/store/selectors/config';
import type {ComposerPlace, Section, Source} from './source';

/** Nothing but this is a reaction to the newest message. */
const REACTION = /^\+:[^:\s]*$/;

type Finder = Awaited<ReturnType<typeof loadFinder>>;

/** With it comes the large table of the system's emoji, so it is fetched when somebody looks for one. */
async function loadFinder() {
    const [{getEmojiByName}, {selectEmojisByName}] = await Promise.all([
        import('@/model/emojis/emoji_table'),
        import('@/store/selectors/emojis/emoji_picker'),
    ]);
    return {getEmojiByName, selectEmojisByName};
}

const found = ({getEmojiByName}: Finder, {channelId, rootId}: ComposerPlace, items: string[]): Section<string> => ({
    items,
    row: name => ({
        leading: (
            <span className="emoji">
                <EmojiView emojiName={name} />
            </span>
        ),
        title: `:${name}:`,
    }),
    complete: (written, name) => dispatch => {
        if (channelId && REACTION.test(written.before) && !written.after) {
            dispatch(addReactionToLatestPost(name, rootId));
            return {text: '', cursor: 0};
        }
        const image = getEmojiByName(name)?.image;
        return completeWord(EMOJI_REGEX, written, image ? toCharacters(image) : `:${name}:`);
    },
});

/** Emoji, after a ":" in a message. */
export const emojiSuggestions: Source = {
    testID: 'emoji_suggestion.list',
    match: ({before}) => getMatchTerm(EMOJI_REGEX, before),
    suggest: (term, place) =>
        async function* (dispatch, getState) {
            const finder = await loadFinder().catch(() => undefined);
            if (!finder) {
                yield [];
                return;
            }
            const find = () => {
                const names = finder.selectEmojisByName(getState());
                return [
                    found(
                        finder,
                        place,
                        term ? searchEmojis(names, term) : names.toSorted((a, b) => compareEmojis(a, b)),
                    ),
                ];
            };
            yield find();
            if (getConfig(getState()).EnableCustomEmoji === 'true') {
                await dispatch(autocompleteCustomEmojis(term));
                yield find();
            }
        },
};
