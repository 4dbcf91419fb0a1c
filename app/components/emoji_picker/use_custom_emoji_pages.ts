import {useRef, useState} from 'react';
import {getCustomEmojis, incrementEmojiPickerPage} from '@/actions/emojis/custom_emojis';
import {useStore} from '@/store/react';
import {getConfig} from '@/store/selectors/config';

const PAGE_SIZE = 200;

/** Fetches the server's own emoji page by page. A page that failed is asked for again. */
export function useCustomEmojiPages() {
    const {dispatch, getState} = useStore();
    const [missingPages, setMissingPages] = useState(() => getConfig(getState()).EnableCustomEmoji === 'true');
    const isLoading = useRef(false);
    const getPage = () => getState().views.emoji.emojiPickerCustomPage;

    const loadPage = async () => {
        if (!missingPages || isLoading.current) {
            return;
        }
        isLoading.current = true;
        const {data} = await dispatch(getCustomEmojis(getPage(), PAGE_SIZE));
        isLoading.current = false;
        if (data && data.length < PAGE_SIZE) {
            setMissingPages(false);
        } else if (data) {
            dispatch(incrementEmojiPickerPage());
        }
    };
    return {missingPages, loadPage, loadFirstPage: () => getPage() === 0 && loadPage()};
}
