import {type ReactNode, useState} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Row} from '@/components/kit/rows/row';
import {isValidUrl} from '@/model/links';
import {preventDoubleTap} from '@/utils/prevent_double_tap';
import styles from './slide_up_panel_item.module.css';

interface Props {
    /** A glyph or a picture. */
    icon: GlyphName | {uri?: string};
    text: string;
    destructive?: boolean;
    /** Whether the option waits for a response. */
    busy?: boolean;
    trailing?: ReactNode;
    onPress?: () => void;
    testID?: string;
}

/** Leaves a gap if there is no picture, so that all options are aligned. */
function Picture({uri}: {uri?: string}) {
    return uri && isValidUrl(uri) ? (
        <img className={styles.picture} src={uri} alt="" />
    ) : (
        <span className={styles.picture} />
    );
}

/** An option of a menu in a sheet. A press doesn't close the sheet. */
export function SlideUpPanelItem({icon, text, destructive = false, busy, trailing, onPress, testID}: Props) {
    const [press] = useState(() => preventDoubleTap((run?: () => void) => run?.(), 500));
    const rowIcon = typeof icon === 'string' ? {icon} : {leading: <Picture {...icon} />};
    return (
        <Row
            {...rowIcon}
            title={text}
            tone={destructive ? 'danger' : undefined}
            aria-busy={busy}
            trailing={trailing}
            testID={testID}
            onPress={() => press(onPress)}
        />
    );
}
