import {IconButton} from '@/components/kit/buttons/icon_button';
import {TopBar} from '@/components/kit/top_bar';
import {useText} from '@/i18n/use_text';
import {useShareStack} from '../share_stack';

/** The top bar of a picker, with a button that closes the picker. */
export function PickerBar({title}: {title: string}) {
    const text = useText();
    const {goBack} = useShareStack();
    return (
        <TopBar
            title={title}
            left={<IconButton icon="arrow-left" label={text('mobile.navigation.back')} onPress={goBack} />}
        />
    );
}
