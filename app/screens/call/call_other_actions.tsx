/*
 * Shows a fixed list of disabled rows in a slide-up panel and watches the store for the end of the
 * call. A request to close the panel dismisses the modal that holds it.
 */
import {useEffect, useRef} from 'react';
import {Row} from '@/components/kit/rows/row';
import {SlideUpPanel, type SlideUpPanelHandle} from '@/components/slide_up_panel/slide_up_panel';
import {useText} from '@/i18n/use_text';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import {useSelector} from '@/store/react';
import {getJoinedChannelId} from '@/store/selectors/calls';

/**
 * `as const` keeps the icon names and message ids as literal types instead of plain strings. The
 * labels also serve as row keys, so they must differ.
 */
const ACTIONS = [
    {icon: 'account-plus-outline', label: 'mobile.calls.add_participants'},
    {icon: 'link-variant', label: 'mobile.calls.copy_link'},
    {icon: 'send-outline', label: 'mobile.calls.feedback'},
] as const;

/** Further actions in a call, until it ends. All are disabled, as none is available yet. */
export function CallOtherActions() {
    const text = useText();
    const componentId = useComponentId();
    const isInCall = useSelector(getJoinedChannelId) !== '';
    const sheet = useRef<SlideUpPanelHandle>(null);
    // Also runs after mounting, so a panel opened just as the call ended closes too. The ref is
    // set by then.
    useEffect(() => {
        if (!isInCall) {
            sheet.current?.closeWithAnimation();
        }
    }, [isInCall]);
    return (
        <SlideUpPanel ref={sheet} fitsContent onRequestClose={() => dismissModal({componentId})}>
            {ACTIONS.map(({icon, label}) => (
                <Row key={label} icon={icon} title={text(label)} disabled onPress={() => undefined} testID="action" />
            ))}
        </SlideUpPanel>
    );
}
