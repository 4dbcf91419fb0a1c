import {afterFrame} from '@platform/frames';
import {focusForTyping} from '@platform/keyboard';
import {fitHeight} from '@platform/text_area';
import {
    type ClipboardEvent,
    type RefObject,
    type SyntheticEvent,
    useEffect,
    useEffectEvent,
    useLayoutEffect,
    useRef,
    useState,
} from 'react';
import {initUploadFiles} from '@/actions/drafts/draft_files';
import {sendDraft} from '@/actions/drafts/send_draft';
import {userTyping} from '@/actions/live/typing';
import {askForNotifications} from '@/actions/server/device';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {useCopyProtection} from '@/hooks/use_copy_protection';
import {useText} from '@/i18n/use_text';
import {type FileError, findFileError} from '@/model/composer/file_limits';
import {isSendable} from '@/model/composer/plan_send';
import type {DraftTarget} from '@/model/drafts';
import {AppEventEmitter} from '@/model/events';
import {Alert} from '@/navigation/alert';
import {useDispatch, useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getFileLimits, getMaxMessageLength, selectFilesFromDraft} from '@/store/selectors/drafts';
import styles from './composer.module.css';
import type {DraftText} from './draft_text';
import {QuickActions} from './quick_actions';
import {isSendKey} from './send_key';
import {TypingIndicator} from './typing_indicator';
import {Uploads} from './uploads';
import {useDraftText, useWritten} from './use_draft_text';

const WARNING_TIME = 5000;

const NO_FAULTS: FileError[] = [];

/** What is wrong with the files that were chosen last. It goes by itself, and when a file makes room. */
function useFileFaults(count: number) {
    const [last, setLast] = useState<{faults: FileError[]; count: number}>();
    useEffect(() => {
        const timer = last && setTimeout(() => setLast(undefined), WARNING_TIME);
        return () => clearTimeout(timer);
    }, [last]);
    const shown = last && count >= last.count ? last.faults : NO_FAULTS;
    return [shown, (faults: FileError[]) => setLast({faults, count})] as const;
}

interface SuggestionsProps {
    field: RefObject<HTMLTextAreaElement | null>;
    draft: DraftText;
    target: DraftTarget;
}

/** Apart from the rest, as only this goes by every letter. */
const DraftSuggestions = ({field, draft, target}: SuggestionsProps) => (
    <Autocomplete field={field} value={useWritten(draft, text => text)} onChangeText={draft.write} {...target} />
);

interface Props {
    target: DraftTarget;
    testID: string;
}

/** Where messages are written. It belongs to one channel or thread for good. */
export function DraftInput({target, testID}: Props) {
    const {channelId, rootId = ''} = target;
    const say = useText();
    const dispatch = useDispatch();
    const box = useRef<HTMLTextAreaElement>(null);
    const draft = useDraftText(target);
    const [isSending, setSending] = useState(false);
    const files = useSelector(state => selectFilesFromDraft(state, target));
    const channelDisplayName = useSelector(state => getChannel(state, channelId)?.display_name ?? '');
    const maxLength = useSelector(getMaxMessageLength);
    const limits = useSelector(getFileLimits);
    const isCopyProtected = useCopyProtection();
    const [faults, warn] = useFileFaults(files.length);

    // Drawn anew with each key, a long text would feel it.
    useLayoutEffect(() => {
        const draw = () => {
            if (box.current && box.current.value !== draft.read()) {
                box.current.value = draft.read();
            }
            fitHeight(box.current);
        };
        draw();
        return draft.listen(draw);
    }, [draft]);

    useEffect(() => afterFrame(() => focusForTyping(box.current)), []);

    /** Puts a text into the box as if it had been typed there. */
    const show = (next: string, cursor: number) => {
        if (box.current) {
            box.current.value = next;
            box.current.setSelectionRange(cursor, cursor);
        }
        draft.write(next);
    };
    /** The user goes on where the new text ends. */
    const replace = (next: string) => {
        show(next, next.length);
        box.current?.focus();
    };
    const insert = useEffectEvent((addition: string) => {
        if (box.current) {
            // A second insertion can come before the first is drawn.
            const {value, selectionStart, selectionEnd} = box.current;
            const before = value.slice(0, selectionStart) + addition;
            show(before + value.slice(selectionEnd), before.length);
        }
    });
    useEffect(
        () => AppEventEmitter.on(rootId ? 'insert_to_comment' : 'insert_to_draft', addition => insert(addition)),
        [rootId],
    );
    useEffect(() => AppEventEmitter.on('BLUR_POST_DRAFT', () => box.current?.blur()), []);

    const isTooLong = useWritten(draft, text => text.trim().length > maxLength);
    const tellLength = useEffectEvent(() =>
        Alert.alert(
            say('mobile.message_length.title'),
            say('mobile.message_length.message', {count: draft.read().trim().length, max: maxLength}),
        ),
    );
    useEffect(() => {
        if (isTooLong) {
            tellLength();
        }
    }, [isTooLong]);

    const add = (added: File[]) => warn(dispatch(initUploadFiles(target, added)));
    const hasRoom = () => {
        const fault = findFileError([], files.length + 1, limits);
        if (fault) {
            warn([fault]);
        }
        return !fault;
    };
    const paste = (event: ClipboardEvent) => {
        const {files: pasted, types} = event.clipboardData;
        // Texts of other programs come with a picture of themselves.
        if (pasted.length && !types.includes('text/plain')) {
            event.preventDefault();
            add([...pasted]);
        }
    };

    const isReady = useWritten(draft, text => isSendable(text, files, maxLength));
    const canSend = isReady && !isSending;
    const send = async () => {
        if (!canSend) {
            return;
        }
        draft.save();
        setSending(true);
        try {
            const fault = await dispatch(sendDraft(target, draft.read()));
            if (fault) {
                Alert.alert(say('mobile.commands.error_title'), fault);
            } else {
                // Whoever has written waits for an answer. The message shows first.
                setTimeout(() => dispatch(askForNotifications()));
            }
        } finally {
            setSending(false);
        }
    };

    const refuse = isCopyProtected ? (event: SyntheticEvent) => event.preventDefault() : undefined;
    const placeholder = rootId ? say('create_comment.addComment') : say('create_post.write', {channelDisplayName});
    return (
        <form
            className={styles.composer}
            aria-label={placeholder}
            onSubmit={event => event.preventDefault()}
            data-testid={testID}
        >
            <TypingIndicator {...target} />
            <DraftSuggestions field={box} draft={draft} target={target} />
            <textarea
                ref={box}
                rows={1}
                placeholder={placeholder}
                aria-label={placeholder}
                autoComplete="off"
                data-pane
                data-testid={`${testID}.post.input`}
                onChange={({target: {value}}) => {
                    draft.write(value);
                    if (value) {
                        dispatch(userTyping(channelId, rootId));
                    }
                }}
                onKeyDown={event => {
                    if (isSendKey(event) && !event.defaultPrevented) {
                        event.preventDefault();
                        send();
                    }
                }}
                onPaste={refuse ?? paste}
                onCopy={refuse}
                onCut={refuse}
                onContextMenu={refuse}
            />
            <Uploads target={target} files={files} faults={faults} />
            {/* The box keeps the focus, and with it the keyboard on the screen. */}
            <div className={styles.actions} role="toolbar" onMouseDown={event => event.preventDefault()}>
                <QuickActions
                    testID={`${testID}.quick_actions`}
                    draft={draft}
                    onChangeText={replace}
                    canUploadFiles={limits.areAllowed}
                    hasRoom={hasRoom}
                    onPickFiles={add}
                />
                <Chip
                    className={styles.send}
                    aria-label={say('mobile.composer.send')}
                    disabled={!canSend}
                    onPress={send}
                    testID={`${testID}.send_action.send.button${canSend ? '' : '.disabled'}`}
                >
                    <OrvicIcon name="send" />
                </Chip>
            </div>
        </form>
    );
}
