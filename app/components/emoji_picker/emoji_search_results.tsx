/*
 * Lists the emoji whose names match a search term. The local search runs on the names in the
 * store, while a delayed copy of the term drives a request for custom emoji. The response is not
 * read here: new emoji reach the list through the store, whose names the component subscribes to.
 */
import {useMemo} from 'react';
import {searchCustomEmojis} from '@/actions/emojis/custom_emojis';
import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {CustomList} from '@/components/list/custom_list';
import {NoSearchResults} from '@/components/list/no_search_results';
import {useDebouncedTerm} from '@/hooks/use_debounced_term';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {filterEmojiSearchInput, searchEmojis} from '@/model/emojis/emoji_search';
import {toSpokenName} from '@/model/emojis/emojis';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {selectEmojisByName} from '@/store/selectors/emojis/emoji_picker';

interface Props {
    searchTerm: string;
    /**
     * Receives the bare name, without the colons that the row's title adds.
     */
    onEmojiPress: (emojiName: string) => void;
}

/** The emoji that match a term. Stored ones are shown at once, more custom ones follow when the server responds. */
export function EmojiSearchResults({searchTerm, onEmojiPress}: Props) {
    const text = useText();
    const names = useSelector(selectEmojisByName);
    // The filtered term is for searching and for the request; the list and the message for no
    // results get the term as it came in.
    const term = filterEmojiSearchInput(searchTerm);
    // Searches again only when the stored names or the filtered term change, not on each render.
    const found = useMemo(() => searchEmojis(names, term), [names, term]);

    const hasCustomEmojis = useSelector(state => getConfig(state).EnableCustomEmoji === 'true');
    const debouncedTerm = useDebouncedTerm(term);
    // The key contains the term, so each term is a load of its own. Nothing is requested if the
    // server has custom emoji turned off or the term is empty.
    useBackgroundLoad(
        hasCustomEmojis && debouncedTerm
            ? {key: `custom emoji "${debouncedTerm}"`, run: searchCustomEmojis(debouncedTerm)}
            : undefined,
    );
    // The data are plain names, so a name also serves as the row's id. It is passed twice to
    // `onPress`, and `onEmojiPress` uses the first argument.
    return (
        <CustomList
            data={found}
            searchTerm={searchTerm}
            canRefresh={false}
            shouldRenderSeparator={false}
            onRowPress={onEmojiPress}
            renderItem={({id, onPress}) => (
                <Row
                    leading={
                        <span className="emoji">
                            <EmojiView emojiName={id} />
                        </span>
                    }
                    title={`:${id}:`}
                    aria-label={toSpokenName(id)}
                    onPress={() => onPress?.(id, id)}
                />
            )}
            noResults={
                <NoSearchResults
                    drawing={<OrvicIcon name="magnify" size={72} />}
                    title={text('mobile.emoji_picker.search.not_found_title', {searchTerm})}
                />
            }
        />
    );
}
