import {hasPermanentSidebar} from '@/store/selectors/device';
import type {AppStore} from '@/store/store';
import {Navigation} from './service';

/**
 * Keeps the channel sidebar docked beside the channel while the user's setting and the width of the window allow it.
 */
export function syncPermanentSidebar(store: AppStore): void {
    const dockOrUndock = () => {
        if (hasPermanentSidebar(store.getState())) {
            Navigation.dockMenu('left');
        } else if (Navigation.getState().dockedMenu) {
            // A user who is typing in the sidebar goes on in the drawer.
            Navigation.undockMenu(document.activeElement?.matches('.nav-menu[data-docked] input') === true);
        }
    };
    store.subscribe(dockOrUndock);
    dockOrUndock();
}
