import type {GlyphName} from '@/components/icons/icon_glyphs';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useText} from '@/i18n/use_text';

interface Props {
    onPress: () => void;
    icon?: GlyphName;
    testID?: string;
}

/** The button beside a custom status. `onPress` has to clear the status, or to remove it from the recent ones. */
export function CustomStatusClearButton({onPress, icon = 'close-circle', testID}: Props) {
    const text = useText();
    return <IconButton icon={icon} label={text('mobile.custom_status.clear')} testID={testID} onPress={onPress} />;
}
