import {onBack} from '@platform/back_button';
import {useEffect} from 'react';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useText} from '@/i18n/use_text';
import {HalvaneShare} from './halvane_share';

const discard = () => HalvaneShare.close(null);

/** A button that discards the share and closes the page. While it is shown, the phone's Back does the same. */
export function ShareCloseButton() {
    const text = useText();
    useEffect(() => onBack(discard), []);
    return <IconButton icon="arrow-left" label={text('mobile.share_extension.error_close')} onPress={discard} />;
}

export function SharePostButton({onPress}: {onPress: () => void}) {
    const text = useText();
    return <IconButton icon="send" label={text('mobile.composer.send')} onPress={onPress} />;
}
