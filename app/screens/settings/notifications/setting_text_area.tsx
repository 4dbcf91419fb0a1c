import {isComposing} from '@platform/keyboard';
import type {ComponentProps} from 'react';
import {LocalizedTextInput} from '@/components/kit/fields/localized_text_input';
import {popTopScreen} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';

/** While its screen closes, the field may appear once more, and must not take the focus from the next screen. */
const focusField = (field: HTMLElement | null) => {
    if (!field?.closest('[data-inactive]')) {
        field?.focus();
    }
};

/** A text area that has the focus when it appears. Enter closes its screen, and Shift+Enter starts a new line. */
export function SettingTextArea(props: ComponentProps<typeof LocalizedTextInput>) {
    const componentId = useComponentId();
    return (
        <LocalizedTextInput
            ref={focusField}
            multiline
            autoCapitalize="none"
            autoCorrect="off"
            enterKeyHint="done"
            onKeyDown={event => {
                if (event.key === 'Enter' && !event.shiftKey && !isComposing(event.nativeEvent)) {
                    event.preventDefault();
                    popTopScreen(componentId);
                }
            }}
            {...props}
        />
    );
}
