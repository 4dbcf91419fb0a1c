import {useState} from 'react';
import {ListSearch} from '@/components/list/list_search';
import {useAfterFrame} from '@/hooks/use_after_frame';
import {EmojiSearchResults} from './emoji_search_results';
import {EmojiSections} from './emoji_sections';

interface Props {
    onEmojiPress: (emojiName: string) => void;
    testID?: string;
}

/** A searchable list of all emoji. */
export function EmojiPicker({onEmojiPress, testID}: Props) {
    const [searchTerm, setSearchTerm] = useState('');
    const shownTerm = useAfterFrame(searchTerm);
    return (
        <>
            <ListSearch value={searchTerm} onChange={setSearchTerm} testID={testID && `${testID}.search_bar`} />
            {shownTerm ? (
                <EmojiSearchResults searchTerm={shownTerm} onEmojiPress={onEmojiPress} />
            ) : (
                <EmojiSections onEmojiPress={onEmojiPress} />
            )}
        </>
    );
}
