import {Row} from '@/components/kit/rows/row';
import {SlideUpPanel} from '@/components/slide_up_panel/slide_up_panel';
import {useText} from '@/i18n/use_text';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';

const ACTIONS = [
    {icon: 'account-plus-outline', label: 'mobile.calls.add_participants'},
    {icon: 'link-variant', label: 'mobile.calls.copy_link'},
    {icon: 'send-outline', label: 'mobile.calls.feedback'},
] as const;

/** Further actions in a call. All are disabled, as none is available yet. */
export function CallOtherActions() {
    const text = useText();
    const componentId = useComponentId();
    return (
        <SlideUpPanel fitsContent onRequestClose={() => dismissModal({componentId})}>
            {ACTIONS.map(({icon, label}) => (
                <Row key={label} icon={icon} title={text(label)} disabled onPress={() => undefined} testID="action" />
            ))}
        </SlideUpPanel>
    );
}
