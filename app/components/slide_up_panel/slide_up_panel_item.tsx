import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Row} from '@/components/kit/rows/row';
import {useSinglePress} from '@/hooks/use_single_press';
import {isValidUrl} from '@/model/links';
import styles from './slide_up_panel_item.module.css';

interface Props {
    /** A glyph or a picture. */
    icon: GlyphName | {uri?: string};
    text: string;
    destructive?: boolean;
    onPress?: () => void;
    testID?: string;
}

/** One option of a menu in a sheet. */
export function SlideUpPanelItem({icon, text, destructive = false, onPress, testID}: Props) {
    const once = useSinglePress(500);
    const uri = typeof icon === 'string' ? undefined : icon.uri;
    return (
        <Row
            icon={typeof icon === 'string' ? icon : undefined}
            leading={uri && isValidUrl(uri) && <img className={styles.picture} src={uri} alt="" />}
            title={text}
            tone={destructive ? 'danger' : undefined}
            testID={testID}
            onPress={() => once(() => onPress?.())}
        />
    );
}
