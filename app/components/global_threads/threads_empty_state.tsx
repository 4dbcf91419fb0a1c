/*
 * Fills the list when it has no threads to show, with a text that depends on the open tab.
 */
import {EmptyState} from '@/components/kit/states/empty_state';
import {useText} from '@/i18n/use_text';
import {EmptyThreadsDrawing} from './empty_threads_drawing';

export function ThreadsEmptyState({isUnreads}: {isUnreads: boolean}) {
    const text = useText();
    // Part of the text ids: for the unread tab, the title is `global_threads.emptyUnreads.title`.
    // A search for the full id does not find this use.
    const tab = isUnreads ? 'emptyUnreads' : 'emptyThreads';
    return (
        <EmptyState title={text(`global_threads.${tab}.title`)} drawing={<EmptyThreadsDrawing />}>
            {text(`global_threads.${tab}.message`)}
        </EmptyState>
    );
}
