import {fitHeight} from '@platform/text_area';
import {focusWhenUncovered} from '@platform/text_boxes';
import {
    type ClipboardEvent,
    type RefObject,
    type SyntheticEvent,
    useEffect,
    useEffectEvent,
    useLayoutEffect,
} from 'react';
import {userTyping} from '@/actions/live/typing';
import {isSendKey} from '@/components/kit/fields/send_key';
import {useCopyProtection} from '@/hooks/use_copy_protection';
import {useText} from '@/i18n/use_text';
import type {DraftTarget} from '@/model/drafts';
import {AppEventEmitter, INSERT_TO_COMMENT, INSERT_TO_DRAFT} from '@/model/events';
import {Alert} from '@/navigation/alert';
import {useDispatch, useSelector} from '@/store/react';
import {isLandscape, isTablet} from '@/store/selectors/device';
import {getMaxMessageLength} from '@/store/selectors/drafts';
import styles from './composer.module.css';
import {type DraftText, useDraftSelector} from './use_draft_text';

/** Shows an alert each time the text becomes longer than the server allows. */
function useLengthAlert(draft: DraftText): void {
    const t = useText();
    const maxLength = useSelector(getMaxMessageLength);
    const isTooLong = useDraftSelector(draft, text => text.trim().length > maxLength);
    const showAlert = useEffectEvent(() => {
        const count = draft.getValue().trim().length;
        Alert.alert(t('mobile.message_length.title'), t('mobile.message_length.message', {count, max: maxLength}));
    });
    useEffect(() => {
        if (isTooLong) {
            showAlert();
        }
    }, [isTooLong]);
}

interface Props {
    field: RefObject<HTMLTextAreaElement | null>;
    draft: DraftText;
    target: DraftTarget;
    placeholder: string;
    /** Called when the user presses Enter on a physical keyboard. */
    onSend: () => void;
    onPasteFiles: (files: File[]) => void;
    testID: string;
}

/**
 * The text field of a composer, which also tells the server that the user is typing and shows an alert if the text is
 * too long. It takes the focus when it appears, unless that opens the on-screen keyboard or interrupts other typing. It
 * doesn't render when the text changes, because that is slow for a long text.
 */
export function PostInput({field, draft, target, placeholder, onSend, onPasteFiles, testID}: Props) {
    const {channelId, rootId = ''} = target;
    const dispatch = useDispatch();
    const isCopyProtected = useCopyProtection();
    const isTall = useSelector(state => isTablet(state) && !isLandscape(state));
    useLengthAlert(draft);

    useLayoutEffect(() => {
        const showText = () => {
            if (field.current && field.current.value !== draft.getValue()) {
                field.current.value = draft.getValue();
                // The caret is at the end now, but browsers go on showing the first lines.
                field.current.scrollTop = field.current.scrollHeight;
            }
            fitHeight(field.current);
        };
        showText();
        return draft.subscribe(showText);
    }, [field, draft]);

    useEffect(() => focusWhenUncovered(field.current), [field]);
    useEffect(() => AppEventEmitter.on('BLUR_POST_DRAFT', () => field.current?.blur()), [field]);
    useEffect(() => {
        const handleInsertTextToDraft = (text: string) => {
            if (field.current) {
                const {selectionStart, selectionEnd} = field.current;
                field.current.setRangeText(text, selectionStart, selectionEnd, 'end');
                draft.setValue(field.current.value);
            }
        };
        return AppEventEmitter.on(rootId ? INSERT_TO_COMMENT : INSERT_TO_DRAFT, handleInsertTextToDraft);
    }, [field, draft, rootId]);

    const pasteFiles = (event: ClipboardEvent) => {
        const {files, types} = event.clipboardData;
        // Text copied from an office program comes with a picture of it. Only the text is pasted.
        if (files.length && !types.includes('text/plain')) {
            event.preventDefault();
            onPasteFiles([...files]);
        }
    };
    const preventCopying = isCopyProtected ? (event: SyntheticEvent) => event.preventDefault() : undefined;
    return (
        <textarea
            ref={field}
            className={isTall ? styles.tall : undefined}
            rows={1}
            placeholder={placeholder}
            aria-label={placeholder}
            autoComplete="off"
            data-pane
            data-text-box
            data-testid={testID}
            onChange={({target: {value}}) => {
                draft.setValue(value);
                if (value) {
                    dispatch(userTyping(channelId, rootId));
                }
            }}
            onBeforeInput={event => {
                // Text fields share one history in Chromium: Ctrl+Z in a thread would go on with the channel's text.
                const isHistory = (event.nativeEvent as InputEvent).inputType.startsWith('history');
                if (isHistory && event.currentTarget.closest('[data-inactive]')) {
                    event.preventDefault();
                }
            }}
            onKeyDown={event => {
                if (isSendKey(event) && !event.defaultPrevented) {
                    event.preventDefault();
                    onSend();
                }
            }}
            onPaste={preventCopying ?? pasteFiles}
            onCopy={preventCopying}
            onCut={preventCopying}
            onContextMenu={preventCopying}
        />
    );
}
