import {createQueue} from './queue';

export interface AlertButton {
    text: string;
    onPress?: () => void;
    style?: 'default' | 'cancel' | 'destructive';
}

export interface AlertOptions {
    /**
     * Whether Back, Escape and a tap beside the alert close it. By default, they act as the cancel button, or as the
     * only button if that is not destructive, and do nothing if there is neither.
     */
    cancelable?: boolean;
    /** Called when the alert is closed without a button, in place of the cancel button's `onPress`. */
    onDismiss?: () => void;
    /** Called when the alert closes because the user was signed out. No button's action is run then. */
    onSignedOut?: () => void;
    /** Whether the alert stays open when the user is signed out, because it is about the device. */
    staysAfterSignOut?: boolean;
}

export interface AlertRecord extends Pick<AlertOptions, 'onSignedOut' | 'staysAfterSignOut'> {
    title: string;
    text: string;
    /** Without buttons, the host adds one that closes the alert. */
    buttons: readonly AlertButton[];
    cancelable: boolean;
    onDismiss?: () => void;
}

/** The open alerts, of which `AlertHost` shows the first. */
export const alerts = createQueue<AlertRecord>();

/** Returns the record of an alert, with the default values for missing options. */
export function describeAlert(
    title: string | null | undefined,
    text = '',
    buttons: readonly AlertButton[] = [],
    {cancelable, onDismiss, ...options}: AlertOptions = {},
): AlertRecord {
    const [first, second] = buttons;
    const onlyButton = second || first?.style === 'destructive' ? undefined : first;
    const cancelButton = buttons.find(({style}) => style === 'cancel') ?? (cancelable ? undefined : onlyButton);
    return {
        ...options,
        title: title ?? '',
        text,
        buttons,
        cancelable: cancelable ?? (!buttons.length || cancelButton !== undefined),
        onDismiss: onDismiss ?? cancelButton?.onPress,
    };
}

/**
 * Shows alerts one after another. Can be called from anywhere. A message that is open already isn't repeated: without a
 * network, several things fail at once.
 */
export const Alert = {
    alert(...args: Parameters<typeof describeAlert>): void {
        const alert = describeAlert(...args);
        const open = alerts.first()?.item;
        const isRepeated = open?.title === alert.title && open.text === alert.text;
        if (!isRepeated || alert.buttons.length || alert.onDismiss) {
            alerts.add(alert);
        }
    },
};

/** Closes the alerts for a user who was signed out, so that the next one can't read them. */
export function closeAlertsOfUser(): void {
    for (const {onSignedOut} of alerts.remove(({item}) => !item.staysAfterSignOut)) {
        onSignedOut?.();
    }
}
