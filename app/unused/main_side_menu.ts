import {mergeNavigationOptions} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';

/** Sets whether a swipe opens the channel drawer. Also opens the drawer, or closes it if `visible` is false. */
export function enableMainSideMenu(enabled: boolean, visible = true): void {
    mergeNavigationOptions('Channel', {sideMenu: {left: {enabled}}});
    Navigation.setMenu('left', visible);
}
