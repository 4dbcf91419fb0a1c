import {pickFiles} from '@platform/pick_files';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {IconButton} from '@/components/kit/buttons/icon_button';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {blurPostDraft} from '@/model/events';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import styles from './composer.module.css';
import type {DraftText} from './draft_text';
import {useWritten} from './use_draft_text';

type Choice = Parameters<typeof pickFiles>[0];

interface Props {
    testID: string;
    draft: DraftText;
    onChangeText: (text: string) => void;
    canUploadFiles: boolean;
    /** Whether the draft takes another file; says so if it doesn't. */
    hasRoom: () => boolean;
    onPickFiles: (files: File[]) => void;
}

const PICTURES = 'image/*,video/*';

/** Shortcuts to what a message can have besides words. */
export function QuickActions({testID, draft, onChangeText, canUploadFiles, hasRoom, onPickFiles}: Props) {
    const say = useText();
    const isEmpty = useWritten(draft, text => text === '');
    const endsWithAt = useWritten(draft, text => text.endsWith('@'));
    const pick = async (choice: Choice) => onPickFiles(await pickFiles(choice));
    const withRoom = (run: () => void) => () => {
        if (hasRoom()) {
            blurPostDraft();
            run();
        }
    };
    const openCamera = () =>
        showModalOverCurrentContext('OptionsModal', {
            title: say('camera_type.title'),
            items: [
                {
                    text: say('camera_type.photo.option'),
                    icon: 'camera-outline',
                    testID: 'camera_type.photo',
                    action: () => pick({accept: 'image/*', fromCamera: true}),
                },
                {
                    text: say('camera_type.video.option'),
                    icon: 'video-outline',
                    testID: 'camera_type.video',
                    action: () => pick({accept: 'video/*', fromCamera: true}),
                },
            ],
        });

    const actions: Array<{id: string; icon: GlyphName; label: MessageId; isDisabled: boolean; run: () => void}> = [
        {
            id: 'at_input_action',
            icon: 'at',
            label: 'mobile.composer.mention',
            isDisabled: endsWithAt,
            run: () => onChangeText(`${draft.read()}@`),
        },
        {
            id: 'slash_input_action',
            icon: 'slash-forward-box-outline',
            label: 'mobile.composer.command',
            isDisabled: !isEmpty,
            run: () => onChangeText('/'),
        },
        {
            id: 'file_action',
            icon: 'file-text-outline',
            label: 'mobile.file_upload.browse',
            isDisabled: !canUploadFiles,
            run: withRoom(() => pick({multiple: true})),
        },
        {
            id: 'image_action',
            icon: 'image-outline',
            label: 'mobile.file_upload.library',
            isDisabled: !canUploadFiles,
            run: withRoom(() => pick({accept: PICTURES, multiple: true})),
        },
        {
            id: 'camera_action',
            icon: 'camera-outline',
            label: 'mobile.file_upload.camera_photo',
            isDisabled: !canUploadFiles,
            run: withRoom(openCamera),
        },
    ];
    return (
        <div className={styles.quick} data-testid={testID}>
            {actions.map(({id, icon, label, isDisabled, run}) => (
                <IconButton
                    key={id}
                    icon={icon}
                    label={say(label)}
                    disabled={isDisabled}
                    onPress={run}
                    testID={`${testID}.${id}${isDisabled ? '.disabled' : ''}`}
                />
            ))}
        </div>
    );
}
