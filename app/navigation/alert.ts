import {createQueue} from './queue';

export interface AlertButton {
    text: string;
    onPress?: () => void;
    style?: 'default' | 'cancel' | 'destructive';
}

export interface AlertOptions {
    /**
     * Whether Back, Escape and a tap beside the alert close it. Left out, they do so when that is the same as pressing
     * the cancel button, or the only one.
     */
    cancelable?: boolean;
    onDismiss?: () => void;
}

export interface AlertRecord {
    title: string;
    text: string;
    /** Without any, the host draws one that only closes the alert. */
    buttons: readonly AlertButton[];
    cancelable: boolean;
    onDismiss?: () => void;
}

export const alerts = createQueue<AlertRecord>();

export function describeAlert(
    title: string | null | undefined,
    text = '',
    buttons: readonly AlertButton[] = [],
    {cancelable, onDismiss}: AlertOptions = {},
): AlertRecord {
    const [first, second] = buttons;
    const sole = second || first?.style === 'destructive' ? undefined : first;
    const wayOut = buttons.find(({style}) => style === 'cancel') ?? (cancelable ? undefined : sole);
    return {
        title: title ?? '',
        text,
        buttons,
        cancelable: cancelable ?? (!buttons.length || wayOut !== undefined),
        onDismiss: onDismiss ?? wayOut?.onPress,
    };
}

/** Questions and messages that the user has to answer, callable from anywhere. Several wait for one another. */
export const Alert = {
    alert: (...args: Parameters<typeof describeAlert>): void => alerts.add(describeAlert(...args)),
};
