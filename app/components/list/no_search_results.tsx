import {EmptyState} from '@/components/kit/states/notices';
import {useText} from '@/i18n/use_text';

/** Shown instead of a list if a search has no results. */
export function NoSearchResults() {
    const text = useText();
    return (
        <EmptyState title={text('mobile.custom_list.no_results')}>
            {text('mobile.emoji_picker.search.not_found_description')}
        </EmptyState>
    );
}
