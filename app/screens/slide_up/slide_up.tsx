import {useEffect, useRef} from 'react';
import {SlideUpPanel, type SlideUpPanelHandle} from '@/components/slide_up_panel/slide_up_panel';
import {AppEventEmitter} from '@/model/events';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';

/** Any content in a sheet of its own. */
export function SlideUp(props: ScreenProps['SlideUp']) {
    const componentId = useComponentId();
    const panel = useRef<SlideUpPanelHandle>(null);
    useEffect(() => AppEventEmitter.on('CLOSE_SLIDE_UP', () => panel.current?.closeWithAnimation()), []);
    return <SlideUpPanel {...props} ref={panel} onRequestClose={() => dismissModal({componentId})} />;
}
