import type {DraftFile} from '@/model/drafts';
import {escapeRegex} from '@/utils/escape_regex';
import {groupBy} from '@/utils/records';

/** Matches a file's name in an error. The upload may have changed the extension. */
const getNamePattern = ({name = ''}: DraftFile): RegExp =>
    new RegExp(escapeRegex(name).replace(/\\\.\w+$/, String.raw`\.\w+`));

/**
 * Returns the errors of failed uploads, one for each cause: those of ten photos would fill the screen. An error that
 * several files have names the first one and the number of the others, as in "lake.jpg +9".
 */
export function summarizeUploadErrors(files: readonly DraftFile[]): string[] {
    const failed = files.flatMap(({error, ...file}) => (error ? {error, pattern: getNamePattern(file)} : []));
    const causes = groupBy(failed, ({error, pattern}) => error.replace(pattern, ''));
    return [...causes.values()].flatMap(([first, ...others]) => {
        const count = others.length ? ` +${others.length}` : '';
        return first?.error.replace(first.pattern, name => name + count) ?? [];
    });
}
