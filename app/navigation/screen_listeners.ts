import {AppEventEmitter, blurPostDraft} from '@/model/events';

interface ScreenEvent {
    componentId: string;
}

export function componentDidAppearListener({componentId}: ScreenEvent): void {
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_OPEN');
    }
    if (componentId === 'MainSidebar' || componentId === 'SettingsSidebar') {
        blurPostDraft();
    }
}

export function componentDidDisappearListener({componentId}: ScreenEvent): void {
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_CLOSE');
    }
}
