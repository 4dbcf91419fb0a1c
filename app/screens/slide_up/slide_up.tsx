import {useLayoutEffect, useRef} from 'react';
import {SlideUpPanel, type SlideUpPanelHandle} from '@/components/slide_up_panel/slide_up_panel';
import {AppEventEmitter} from '@/model/events';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';

/** A bottom sheet with any content. The event `CLOSE_SLIDE_UP` closes it. */
export function SlideUp({children, ...panel}: ScreenProps['SlideUp']) {
    const componentId = useComponentId();
    const sheet = useRef<SlideUpPanelHandle>(null);
    // The effect has to run before the first frame: a choice can be made as soon as the sheet is visible.
    useLayoutEffect(() => AppEventEmitter.on('CLOSE_SLIDE_UP', () => sheet.current?.closeWithAnimation()), []);
    return (
        <SlideUpPanel {...panel} ref={sheet} onRequestClose={() => dismissModal({componentId})}>
            {children}
        </SlideUpPanel>
    );
}
