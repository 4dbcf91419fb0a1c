import {type ReactNode, useEffect} from 'react';
import {EmptyState} from '@/components/kit/states/notices';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';

/** Waits for results of the server, and for the user to stop typing. */
const ANNOUNCE_DELAY_MS = 1000;

interface Props {
    title?: string;
    drawing?: ReactNode;
}

/** Shown instead of a list if a search has no results. */
export function NoSearchResults({title: givenTitle, drawing}: Props) {
    const text = useText();
    const title = givenTitle ?? text('mobile.custom_list.no_results');
    useEffect(() => {
        const timer = setTimeout(() => announce(title), ANNOUNCE_DELAY_MS);
        return () => clearTimeout(timer);
    }, [title]);
    return (
        <EmptyState drawing={drawing} title={title}>
            {text('mobile.emoji_picker.search.not_found_description')}
        </EmptyState>
    );
}
