import {expect, it} from 'vitest';
import {resetToChannel} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';
import {enableMainSideMenu} from './main_side_menu';

it('disables the swipe that opens the channel drawer, also while the drawer is open', () => {
    const top = () => Navigation.getNavigationTopComponentId();
    const isSwipeEnabled = () => Navigation.getState().layers[0]?.screens[0]?.options.sideMenu?.left?.enabled;
    resetToChannel();
    enableMainSideMenu(false);
    expect([isSwipeEnabled(), top()]).toEqual([false, 'MainSidebar']);
    enableMainSideMenu(true, false);
    expect([isSwipeEnabled(), top()]).toEqual([true, 'Channel']);
});
