import {useTheme} from '@/hooks/use_theme';
import {GlobalStyles} from '@/styles/global_styles';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {IntlText} from './intl_text';

/** A text, or an error: one of the server's, or one that the app has words of its own for. */
export type ShownError =
    string | {message?: string; intl?: {id: string; defaultMessage: string; values?: Record<string, string | number>}};

interface Props {
    error?: ShownError | null;
    className?: string;
    testID?: string;
}

export function ErrorText({error, className, testID}: Props) {
    const styles = getStyles(useTheme());
    const {intl, message} = typeof error === 'string' ? {message: error} : (error ?? {});
    if (!intl && !message) {
        return null;
    }
    return (
        <p role="alert" className={concatStyles(GlobalStyles.errorLabel, styles.error, className)} data-testid={testID}>
            {intl ? <IntlText {...intl} /> : message}
        </p>
    );
}

const getStyles = makeStyleSheetFromTheme(theme => ({error: {color: theme.errorTextColor}}));
