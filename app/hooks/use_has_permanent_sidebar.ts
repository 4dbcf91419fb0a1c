import {usePermanentSidebar} from './use_permanent_sidebar';
import {useSplitView} from './use_split_view';

/** Whether the channel list stands beside the content now, which leaves the content less room. */
export function useHasPermanentSidebar(): boolean {
    const isPermanent = usePermanentSidebar();
    const isSplit = useSplitView();
    return isPermanent && !isSplit;
}
