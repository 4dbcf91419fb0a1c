/*
 * Offers two buttons, one for photos and one for videos, and reports the choice through `onPress`.
 * It keeps no state and does not open the camera or close itself, so the caller has to do both.
 */
import type {CameraMedia} from '@platform/camera';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import styles from './camera_type_picker.module.css';

/**
 * The buttons appear in this order. `media` serves as the React key, as the end of the test id,
 * such as "camera_type.photo", and as the value handed to `onPress`, so it has to be unique.
 */
const OPTIONS: Array<{media: CameraMedia; icon: GlyphName; label: MessageId}> = [
    {media: 'photo', icon: 'camera-outline', label: 'camera_type.photo.option'},
    {media: 'video', icon: 'video-outline', label: 'camera_type.video.option'},
];

/** Lets the user choose whether to take a photo or a video. */
export function CameraTypePicker({onPress}: {onPress: (media: CameraMedia) => void}) {
    const text = useText();
    return (
        <div className={styles.picker}>
            <h2>{text('camera_type.title')}</h2>
            <div className={styles.options}>
                {OPTIONS.map(({media, icon, label}) => (
                    <button
                        key={media}
                        type="button"
                        data-testid={`camera_type.${media}`}
                        onClick={() => onPress(media)}
                    >
                        <OrvicIcon name={icon} className={styles.icon} />
                        {text(label)}
                    </button>
                ))}
            </div>
        </div>
    );
}
