import {latinise} from '@/utils/accents';

/**
 * Builds the name used in URLs from a display name, without accents. Empty if no character is allowed in URLs. Only the
 * first run of hyphens is shortened to one.
 */
export const cleanUpUrlable = (displayName: string): string =>
    latinise(displayName)
        .trim()
        .replaceAll('-', ' ')
        .replace(/[^\w\s]/g, '')
        .toLowerCase()
        .replace(/\s/g, '-')
        .replace(/-{2,}/, '-')
        .replace(/^-+|-+$/g, '');
