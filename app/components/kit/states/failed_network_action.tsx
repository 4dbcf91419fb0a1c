/*
 * Renders an alert with a drawing, a title, a message and a retry button. Each text falls back to
 * its translated default separately, so a caller that sets only `errorMessage` still gets the
 * default title above it. No state is kept here: a press goes straight to `onRetry`, and the alert
 * stays until the caller renders something else.
 */
import {Button} from '@/components/kit/buttons/button';
import {useText} from '@/i18n/use_text';
import {concatStyles} from '@/styles/class_names';
import styles from './failed_network_action.module.css';

interface Props {
    onRetry: () => void;
    /**
     * An empty string counts as given, because `??` replaces only null and undefined: `''` leaves
     * the heading empty.
     */
    errorTitle?: string;
    errorMessage?: string;
    actionText?: string;
}

/** An error message with a button to retry. By default, it says that there is no network connection. */
export function FailedNetworkAction({onRetry, errorTitle, errorMessage, actionText}: Props) {
    const text = useText();
    return (
        <div role="alert" className={concatStyles('empty', styles.view)}>
            <CloudIcon className={styles.cloud} width={76} height={76} />
            <h2 data-testid="error_title">{errorTitle ?? text('mobile.failed_network_action.title')}</h2>
            <p data-testid="error_text">{errorMessage ?? text('mobile.failed_network_action.shortDescription')}</p>
            <Button kind="primary" onPress={onRetry}>
                {actionText ?? text('mobile.failed_network_action.retry')}
            </Button>
        </div>
    );
}

/** A cloud with a sad face. */
const CloudIcon = (props: {className?: string; width: number; height: number}) => (
    <svg viewBox="0 0 72 47" fill="currentColor" aria-hidden data-testid="failed_network_action.cloud_icon" {...props}>
        <path
            fillRule="evenodd"
            d="M58 18.6A22 22 0 0 0 16.2 13.1 17 17 0 0 0 17 47H57.5A14.3 14.3 0 0 0 58 18.6ZM27.5 21.5a3 3 0 1 1 0 6 3 3 0 0 1 0-6ZM44.5 21.5a3 3 0 1 1 0 6 3 3 0 0 1 0-6ZM36 31c4 0 7.4 2 9 5.2a1.5 1.5 0 0 1-2.7 1.3C41.2 35.3 38.8 34 36 34s-5.2 1.3-6.3 3.5A1.5 1.5 0 0 1 27 36.2C28.6 33 32 31 36 31Z"
        />
    </svg>
);
