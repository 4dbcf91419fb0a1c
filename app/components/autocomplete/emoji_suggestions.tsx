import {autocompleteCustomEmojis} from '@/actions/emojis/custom_emojis';
import {addReactionToLatestPost} from '@/actions/posts/react_to_post';
import {EmojiView} from '@/components/emoji_view';
import {completeWord, EMOJI_REGEX, getMatchTerm} from '@/model/completion';
import {searchEmojis} from '@/model/emojis/emoji_search';
import {compareEmojis, toCharacters} from '@/model/emojis/emojis';
import {lazyModule} from '@/navigation/lazy_module';
import {getConfig} from '@/store/selectors/config';
import type {MessagePlace, Section, Source} from './source';

/** A message that consists of "+:name" is a reaction to the latest post. */
const REACTION_MESSAGE = /^\+:[^:\s]*$/;

type Finder = Awaited<ReturnType<typeof loadFinder>>;

async function loadFinder() {
    const [{getEmojiByName}, {selectEmojisByName}] = await Promise.all([
        import('@/model/emojis/emoji_table'),
        import('@/store/selectors/emojis/emoji_picker'),
    ]);
    return {getEmojiByName, selectEmojisByName};
}

/**
 * Loads the large table of emoji only when the user starts typing the name of one. Another `import()` for each letter
 * would delay the suggestions until after the next key.
 */
const {preload, get: getFinder} = lazyModule(loadFinder);

const emojiSection = ({getEmojiByName}: Finder, {rootId}: MessagePlace, items: string[]): Section<string> => ({
    items,
    row: name => ({
        leading: (
            <span className="emoji">
                <EmojiView emojiName={name} />
            </span>
        ),
        title: `:${name}:`,
    }),
    complete: (textAtCursor, name) => dispatch => {
        if (rootId !== undefined && REACTION_MESSAGE.test(textAtCursor.before) && !textAtCursor.after) {
            dispatch(addReactionToLatestPost(name, rootId));
            return {text: '', cursor: 0};
        }
        const image = getEmojiByName(name)?.image;
        return completeWord(EMOJI_REGEX, textAtCursor, image ? toCharacters(image) : `:${name}:`);
    },
});

/**
 * Suggests emoji after a ":" in a message, and inserts the chosen one as a character, or as ":name:" if it is a custom
 * one. If the message is only "+:" and a name, it is added as a reaction to the latest post instead.
 */
export const emojiSuggestions: Source = {
    testID: 'emoji_suggestion.list',
    // Shorter texts are often smileys, such as ":D" and ":xD".
    completesOnEnter: /^([+-]1|\w{3})/,
    match: ({before}) => getMatchTerm(EMOJI_REGEX, before),
    suggest: (term, place, typingEnd) =>
        async function* (dispatch, getState) {
            await preload().catch(() => undefined);
            const finder = getFinder();
            if (!finder) {
                yield [];
                return;
            }
            const find = () => {
                const names = finder.selectEmojisByName(getState());
                return [
                    emojiSection(
                        finder,
                        place,
                        term ? searchEmojis(names, term) : names.toSorted((a, b) => compareEmojis(a, b)),
                    ),
                ];
            };
            yield find();
            if (getConfig(getState()).EnableCustomEmoji === 'true') {
                await typingEnd;
                await dispatch(autocompleteCustomEmojis(term));
                yield find();
            }
        },
};
