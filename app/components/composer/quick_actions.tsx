/*
 * Draws a row of buttons from one table of actions. Two of them build a new text from the draft
 * and hand it to the caller, which owns the write; the other three get files from a picker or the
 * camera and pass them to the upload callback. Those three share a wrapper that checks the file
 * limit at the moment of the press, before anything opens. The row follows the draft through two
 * yes-or-no facts about its text, and reads the text itself only when a button needs it.
 */
import type {CameraMedia} from '@platform/camera';
import {pickFiles} from '@platform/pick_files';
import type {Compress} from '@/actions/uploads/draft_files';
import {captureMedia} from '@/components/files/capture_media';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {IconButton} from '@/components/kit/buttons/icon_button';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter, blurPostDraft} from '@/model/events';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {CameraTypePicker} from './camera_type_picker';
import styles from './composer.module.css';
import {type DraftText, useDraftSelector} from './use_draft_text';

type PickOptions = Parameters<typeof pickFiles>[0];

const PHOTOS_AND_VIDEOS = 'image/*,video/*';

/** Opens a sheet with a choice of photo and video. `capture` is called in the handler of the user's tap. */
function openCameraTypePicker(capture: (media: CameraMedia) => void): void {
    const onPress = (media: CameraMedia) => {
        // The sheet is told to close first, but nothing is awaited before the capture. Browsers
        // tie opening a camera or file picker to a user's tap, so a delay here could make them
        // refuse it.
        AppEventEmitter.emit('CLOSE_SLIDE_UP');
        capture(media);
    };
    showModalOverCurrentContext(
        'SlideUp',
        {fitsContent: true, children: <CameraTypePicker onPress={onPress} />},
        {topBar: {title: {id: 'camera_type.title'}}},
    );
}

interface Props {
    testID: string;
    draft: DraftText;
    /** Called with the new text of the message, which the caller has to put into the draft. */
    onTextChange: (text: string) => void;
    canUploadFiles: boolean;
    /** Returns whether the draft can have another file. Shows an error if not. */
    checkFileLimit: () => boolean;
    onUploadFiles: (files: File[], compress?: Compress) => void;
}

/** Buttons that append an "@" to the message, start a command in an empty one, or add files. */
export function QuickActions({testID, draft, onTextChange, canUploadFiles, checkFileLimit, onUploadFiles}: Props) {
    const t = useText();
    // Not trimmed, so a single space already counts as text and disables the slash button.
    const isEmpty = useDraftSelector(draft, text => text === '');
    // Prevents a doubled "@": the button is disabled at "hi@" and enabled again at "hi@a".
    const endsWithAt = useDraftSelector(draft, text => text.endsWith('@'));
    // Leaves out `compress`, while the camera action passes on the whole callback, so that a
    // capture can set it.
    const pick = async (options: PickOptions) => onUploadFiles(await pickFiles(options));
    // Wraps an action without running it. If the limit is reached, the field isn't blurred and no
    // picker opens.
    const unlessFull = (openPicker: () => void) => () => {
        if (checkFileLimit()) {
            blurPostDraft();
            openPicker();
        }
    };

    const actions: Array<{id: string; icon: GlyphName; label: MessageId; isDisabled: boolean; run: () => void}> = [
        {
            id: 'at_input_action',
            icon: 'at',
            label: 'mobile.composer.mention',
            isDisabled: endsWithAt,
            // Reads the draft when pressed, because a text captured during rendering could be out
            // of date. The "@" goes to the end, not to the caret: "hi" becomes "hi@".
            run: () => onTextChange(`${draft.getValue()}@`),
        },
        {
            id: 'slash_input_action',
            icon: 'slash-forward-box-outline',
            label: 'mobile.composer.command',
            isDisabled: !isEmpty,
            // Replaces the whole text, which loses nothing only because the button is disabled
            // unless the draft is empty.
            run: () => onTextChange('/'),
        },
        {
            id: 'file_action',
            icon: 'file-text-outline',
            label: 'mobile.file_upload.browse',
            isDisabled: !canUploadFiles,
            run: unlessFull(() => pick({multiple: true})),
        },
        {
            id: 'image_action',
            icon: 'image-outline',
            label: 'mobile.file_upload.library',
            isDisabled: !canUploadFiles,
            run: unlessFull(() => pick({accept: PHOTOS_AND_VIDEOS, multiple: true})),
        },
        {
            id: 'camera_action',
            icon: 'camera-outline',
            label: 'mobile.file_upload.camera_photo',
            isDisabled: !canUploadFiles,
            run: unlessFull(() => openCameraTypePicker(media => captureMedia(media, onUploadFiles))),
        },
    ];
    return (
        <div className={styles.quick} data-testid={testID}>
            {actions.map(({id, icon, label, isDisabled, run}) => (
                <IconButton
                    key={id}
                    icon={icon}
                    label={t(label)}
                    disabled={isDisabled}
                    onPress={run}
                    testID={`${testID}.${id}${isDisabled ? '.disabled' : ''}`}
                />
            ))}
        </div>
    );
}
