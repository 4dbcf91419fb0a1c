import {AppEventEmitter, blurPostDraft} from '@/model/events';
import {Navigation} from './service';

const drawers = ['MainSidebar', 'SettingsSidebar'];

interface ScreenEvent {
    componentId: string;
}

/** Emits an event when the channel sidebar opens. Takes the focus from the text box when a drawer opens above it. */
export function componentDidAppearListener({componentId}: ScreenEvent): void {
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_OPEN');
    }
    // A sidebar that is shown beside the channel doesn't interrupt the user.
    if (drawers.includes(componentId) && Navigation.getNavigationTopComponentId() === componentId) {
        blurPostDraft();
    }
}

/** Emits an event when the channel sidebar closes. */
export function componentDidDisappearListener({componentId}: ScreenEvent): void {
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_CLOSE');
    }
}
