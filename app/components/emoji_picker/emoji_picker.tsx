/*
 * Puts a search field above a list that is either all sections or the matches of a term. The typed
 * term is state here, and a copy of it that follows a frame later chooses the list, so typing need
 * not wait for the list to render. Enter bypasses that copy and searches with the typed term.
 */
import {useState} from 'react';
import {ListSearch} from '@/components/list/list_search';
import {useAfterFrame} from '@/hooks/use_after_frame';
import {filterEmojiSearchInput, searchEmojis} from '@/model/emojis/emoji_search';
import {useStore} from '@/store/react';
import {selectEmojisByName} from '@/store/selectors/emojis/emoji_picker';
import {EmojiSearchResults} from './emoji_search_results';
import {EmojiSections} from './emoji_sections';

interface Props {
    onEmojiPress: (emojiName: string) => void;
    testID?: string;
}

/** A searchable list of all emoji. */
export function EmojiPicker({onEmojiPress, testID}: Props) {
    // Only Enter needs the names, so they are read at that moment instead of through a
    // subscription that would render the picker again.
    const {getState} = useStore();
    const [searchTerm, setSearchTerm] = useState('');
    const shownTerm = useAfterFrame(searchTerm);
    const chooseFirst = () => {
        // The list may still show the results of the previous term.
        const [first] = searchEmojis(selectEmojisByName(getState()), filterEmojiSearchInput(searchTerm));
        // Enter does nothing if no emoji matches.
        if (first) {
            onEmojiPress(first);
        }
    };
    return (
        <>
            <ListSearch
                value={searchTerm}
                onChange={setSearchTerm}
                onEnter={chooseFirst}
                testID={testID && `${testID}.search_bar`}
            />
            {shownTerm ? (
                <EmojiSearchResults searchTerm={shownTerm} onEmojiPress={onEmojiPress} />
            ) : (
                <EmojiSections onEmojiPress={onEmojiPress} />
            )}
        </>
    );
}
