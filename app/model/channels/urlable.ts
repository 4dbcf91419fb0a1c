import {latinise} from '@/utils/accents';

interface Options {
    /** Writes accented letters plainly, instead of dropping them. */
    foldAccents?: boolean;
}

/**
 * Builds the name used in URLs from a display name. Empty if no character is allowed in URLs. Only the first run of
 * hyphens is shortened to one.
 */
export const cleanUpUrlable = (displayName: string, {foldAccents = false}: Options = {}): string =>
    (foldAccents ? latinise(displayName) : displayName)
        .trim()
        .replaceAll('-', ' ')
        .replace(/[^\w\s]/g, '')
        .toLowerCase()
        .replace(/\s/g, '-')
        .replace(/-{2,}/, '-')
        .replace(/^-+|-+$/g, '');
