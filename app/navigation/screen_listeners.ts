import {AppEventEmitter, blurPostDraft} from '@/model/events';
import {Navigation} from './service';

const drawers = ['MainSidebar', 'SettingsSidebar'];

interface ScreenEvent {
    componentId: string;
}

export function componentDidAppearListener({componentId}: ScreenEvent): void {
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_OPEN');
    }
    // A sidebar that is shown beside the channel doesn't interrupt the user.
    if (drawers.includes(componentId) && Navigation.getNavigationTopComponentId() === componentId) {
        blurPostDraft();
    }
}

export function componentDidDisappearListener({componentId}: ScreenEvent): void {
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_CLOSE');
    }
}
