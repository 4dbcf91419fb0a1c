import {replaceText} from '@platform/text_area';
import {focusForTyping, focusWhenUncovered} from '@platform/text_boxes';
import {type RefObject, useRef} from 'react';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {useDidUpdate} from '@/hooks/use_did_update';
import {useText} from '@/i18n/use_text';
import type {DraftTarget} from '@/model/drafts';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {selectFilesFromDraft} from '@/store/selectors/drafts';
import styles from './composer.module.css';
import {PostInput} from './post_input';
import {QuickActions} from './quick_actions';
import {TypingIndicator} from './typing_indicator';
import {Uploads} from './uploads';
import {useAddFiles} from './use_add_files';
import {type DraftText, useDraftText, usePaintedText} from './use_draft_text';
import {useSendMessage} from './use_send_message';

interface SuggestionsProps {
    field: RefObject<HTMLTextAreaElement | null>;
    draft: DraftText;
    target: DraftTarget;
}

/** A component of its own, because it renders after every typed letter. */
const DraftSuggestions = ({field, draft, target: {channelId, rootId = ''}}: SuggestionsProps) => (
    <Autocomplete
        field={field}
        value={usePaintedText(draft)}
        onChangeText={draft.setValue}
        channelId={channelId}
        rootId={rootId}
    />
);

interface SendActionProps {
    field: RefObject<HTMLTextAreaElement | null>;
    disabled: boolean;
    handleSendMessage: () => void;
    testID: string;
}

/**
 * The send button. Voice control and screen readers focus it before they press it. The user goes on writing, so the text
 * field gets the focus back.
 */
function SendAction({field, disabled, handleSendMessage, testID}: SendActionProps) {
    const tookFocus = useRef(false);
    return (
        <Chip
            className={styles.send}
            aria-label={useText()('mobile.composer.send')}
            disabled={disabled}
            onFocus={({relatedTarget}) => {
                tookFocus.current = relatedTarget === field.current;
            }}
            onMouseDown={({currentTarget}) => {
                if (tookFocus.current && document.activeElement === currentTarget) {
                    field.current?.focus();
                }
            }}
            onPress={handleSendMessage}
            testID={`${testID}.send.button${disabled ? '.disabled' : ''}`}
        >
            <OrvicIcon name="send" />
        </Chip>
    );
}

interface Props {
    target: DraftTarget;
    testID: string;
}

/**
 * The composer of a channel or thread. Another target needs another `key`, because the composer keeps its first text.
 */
export function DraftInput({target, testID}: Props) {
    const t = useText();
    const field = useRef<HTMLTextAreaElement>(null);
    const draft = useDraftText(target);
    const files = useSelector(state => selectFilesFromDraft(state, target));
    const channelDisplayName = useSelector(state => getChannel(state, target.channelId)?.display_name ?? '');
    const {canSubmit, handleSendMessage} = useSendMessage(target, draft, files);
    const {fileErrors, canUploadFiles, addFiles, checkFileLimit} = useAddFiles(target, files.length);

    const hasFiles = files.length > 0;
    useDidUpdate(() => (hasFiles ? undefined : focusForTyping(field.current)), [hasFiles]);

    /** Lets the user go on writing: the button that opened the picker took the focus from the text field. */
    const addPickedFiles: typeof addFiles = (picked, compress) => {
        focusWhenUncovered(field.current);
        addFiles(picked, compress);
    };

    /**
     * Whether the user has typed, clicked or moved the caret here. An Enter before that is meant for what has opened the
     * channel, and must not send the draft that was stored there.
     */
    const isInUse = useRef(false);
    const startUse = () => {
        isInUse.current = true;
    };

    const handleInputQuickAction = (text: string) => {
        if (field.current) {
            field.current.focus();
            replaceText(field.current, text);
        }
        draft.setValue(text);
    };
    const placeholder = target.rootId ? t('create_comment.addComment') : t('create_post.write', {channelDisplayName});
    return (
        <form
            className={styles.composer}
            aria-label={placeholder}
            // Gets the focus when a button in it is removed.
            tabIndex={-1}
            onSubmit={event => event.preventDefault()}
            onInput={startUse}
            onPointerDown={startUse}
            onKeyDown={({key}) => key !== 'Enter' && startUse()}
            data-testid={testID}
        >
            <TypingIndicator {...target} />
            <DraftSuggestions field={field} draft={draft} target={target} />
            <PostInput
                field={field}
                draft={draft}
                target={target}
                placeholder={placeholder}
                onSend={() => isInUse.current && handleSendMessage()}
                onPasteFiles={addFiles}
                testID={`${testID}.post.input`}
            />
            <Uploads target={target} files={files} fileErrors={fileErrors} />
            {/* Buttons don't take the focus from the text field, because that would close the on-screen keyboard. */}
            <div className={styles.actions} role="toolbar" onMouseDown={event => event.preventDefault()}>
                <QuickActions
                    testID={`${testID}.quick_actions`}
                    draft={draft}
                    onTextChange={handleInputQuickAction}
                    canUploadFiles={canUploadFiles}
                    checkFileLimit={checkFileLimit}
                    onUploadFiles={addPickedFiles}
                />
                <SendAction
                    field={field}
                    disabled={!canSubmit}
                    handleSendMessage={handleSendMessage}
                    testID={`${testID}.send_action`}
                />
            </div>
        </form>
    );
}
