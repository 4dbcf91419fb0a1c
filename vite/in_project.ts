import {normalizePath} from 'vite';
import {escapeRegex} from '../app/utils/escape_regex.ts';

const ROOT = escapeRegex(normalizePath(process.cwd()));

/**
 * Returns a pattern that matches the ids of the project's own modules. `path` is a regular expression for their path
 * from the project's root, because the folder that holds the project can have any name. Ignores case: on Windows, the
 * working folder is spelled as the user has typed it, and the ids as the folder is named.
 */
export const inProject = (path: string) => new RegExp(`^${ROOT}/${path}`, 'i');
