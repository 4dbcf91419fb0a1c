import {AppEventEmitter, type AppEvents} from '@/model/events';
import {RuntimeState} from '@/runtime_state';

interface ScreenEvent {
    componentId: string;
}

type PlainEvent = {[E in keyof AppEvents]: undefined extends AppEvents[E] ? E : never}[keyof AppEvents];

const onAppear: Record<string, PlainEvent[]> = {
    MainSidebar: ['MAIN_SIDEBAR_DID_OPEN', 'BLUR_POST_DRAFT'],
    SettingsSidebar: ['BLUR_POST_DRAFT'],
};

export function componentDidAppearListener({componentId}: ScreenEvent): void {
    if (!componentId.startsWith('!screen')) {
        RuntimeState.addNavigationComponentId(componentId);
    }
    for (const event of onAppear[componentId] ?? []) {
        AppEventEmitter.emit(event);
    }
}

export function componentDidDisappearListener({componentId}: ScreenEvent): void {
    // The channel stays under whatever is opened.
    if (componentId !== 'Channel') {
        RuntimeState.removeNavigationComponentId(componentId);
    }
    if (componentId === 'MainSidebar') {
        AppEventEmitter.emit('MAIN_SIDEBAR_DID_CLOSE');
    }
}
