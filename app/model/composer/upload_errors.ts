import type {DraftFile} from '@/model/drafts';
import {groupBy} from '@/utils/records';

/**
 * Returns the errors of failed uploads, one for each cause: those of ten photos would fill the screen. An error that
 * several files have names the first one and the number of the others, as in "lake.jpg +9".
 */
export function summarizeUploadErrors(files: readonly DraftFile[]): string[] {
    const failed = files.filter(({error}) => error);
    // The upload may have changed the extension.
    const causes = groupBy(failed, ({name = '', error}) => error?.replace(name.replace(/\.\w+$/, ''), ''));
    return Array.from(causes.values(), ([{name = '', error = ''} = {}, ...others]) =>
        others.length ? error.replace(name, () => `${name} +${others.length}`) : error,
    );
}
