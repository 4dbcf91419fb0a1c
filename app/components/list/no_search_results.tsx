/*
 * Renders an empty state for a search and passes its title to `useResultAnnouncement` too, so both
 * use the same text.
 */
import type {ReactNode} from 'react';
import {EmptyState} from '@/components/kit/states/empty_state';
import {useText} from '@/i18n/use_text';
import {useResultAnnouncement} from './use_result_announcement';

interface Props {
    title?: string;
    drawing?: ReactNode;
}

/** Shown instead of a list if a search has no results. */
export function NoSearchResults({title: givenTitle, drawing}: Props) {
    const text = useText();
    // Only a missing title gets the default. An empty string is kept.
    const title = givenTitle ?? text('mobile.custom_list.no_results');
    useResultAnnouncement(title);
    return (
        <EmptyState drawing={drawing} title={title}>
            {text('mobile.emoji_picker.search.not_found_description')}
        </EmptyState>
    );
}
