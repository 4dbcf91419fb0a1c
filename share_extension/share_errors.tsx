import {Button} from '@/components/kit/buttons/button';
import {ErrorText} from '@/components/kit/fields/error_text';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import type {FormatText} from '@/i18n/use_text';
import {useText} from '@/i18n/use_text';
import type {FileLimits} from '@/model/composer/file_limits';
import {getFormattedFileSize} from '@/model/files/files';
import type {TeamRecord} from '@/model/teams/types';
import styles from './share.module.css';
import type {SharedItems} from './shared_items';

/** The share and the results of the checks. The fields of `SharedItems` are missing if a check has failed. */
export interface ShareState extends Partial<Omit<SharedItems, 'files'>> {
    loading: boolean;
    authorized?: boolean;
    hasPermission?: boolean;
    files: SharedItems['files'];
}

interface Circumstances {
    share: ShareState;
    /** `maxSize` applies to all files together. */
    limits: FileLimits;
    team?: Pick<TeamRecord, 'id'>;
    text: FormatText;
}

/**
 * Returns the element to show in place of the form: a spinner while loading, or the first error. Undefined if all is
 * well.
 */
export function getErrorElement({share, limits, team, text}: Circumstances) {
    const {loading, authorized, hasPermission, files, totalSize = 0} = share;
    const {areAllowed, maxCount, maxSize} = limits;
    if (loading) {
        return <LoadingSpinner />;
    }
    if (!authorized) {
        return <ShareErrorView />;
    }
    if (!team?.id) {
        return <ShareErrorView message={text('mobile.extension.team_required')} />;
    }
    if (!areAllowed) {
        return <ShareErrorView message={text('mobile.file_upload.disabled')} />;
    }
    if (!hasPermission) {
        return <ShareErrorView message={text('mobile.extension.permission')} />;
    }
    if (files.length > maxCount) {
        return <ShareErrorView message={text('mobile.extension.file_limit', {count: maxCount})} />;
    }
    if (totalSize > maxSize) {
        const size = getFormattedFileSize({size: maxSize});
        return <ShareErrorView message={text('mobile.extension.max_file_size', {size})} />;
    }
    return undefined;
}

/** Shows an error. Without a message, asks the user to sign in to the app, which then returns to the share. */
export function ShareErrorView({message}: {message?: string}) {
    const text = useText();
    return (
        <div className={`column ${styles.refusal}`}>
            <ErrorText error={message ?? text('mobile.extension.authentication_required')} />
            {!message && (
                <Button kind="primary" onPress={() => location.assign('/')}>
                    {text('login.signIn')}
                </Button>
            )}
        </div>
    );
}
