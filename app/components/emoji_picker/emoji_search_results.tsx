import {useMemo} from 'react';
import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {EmptyState} from '@/components/kit/states/notices';
import {CustomList} from '@/components/list/custom_list';
import {useText} from '@/i18n/use_text';
import {filterEmojiSearchInput, searchEmojis} from '@/model/emojis/emoji_search';
import {toSpokenName} from '@/model/emojis/emojis';
import {useSelector} from '@/store/react';
import {selectEmojisByName} from '@/store/selectors/emojis/emoji_picker';

interface Props {
    searchTerm: string;
    onEmojiPress: (emojiName: string) => void;
}

export function EmojiSearchResults({searchTerm, onEmojiPress}: Props) {
    const text = useText();
    const names = useSelector(selectEmojisByName);
    const found = useMemo(() => searchEmojis(names, filterEmojiSearchInput(searchTerm)), [names, searchTerm]);
    return (
        <CustomList
            data={found}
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
                <EmptyState
                    drawing={<OrvicIcon name="magnify" size={72} />}
                    title={text('mobile.emoji_picker.search.not_found_title', {searchTerm})}
                >
                    {text('mobile.emoji_picker.search.not_found_description')}
                </EmptyState>
            }
        />
    );
}
