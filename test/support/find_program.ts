import {accessSync, constants} from 'node:fs';
import {delimiter, resolve} from 'node:path';

/** Returns the path of the first program that is installed. Names can be paths as well. */
export function findProgram(...names: string[]): string | undefined {
    const folders = (process.env.PATH ?? '').split(delimiter);
    return names
        .flatMap(name => folders.map(folder => resolve(folder, name)))
        .find(path => {
            try {
                accessSync(path, constants.X_OK);
                return true;
            } catch {
                return false;
            }
        });
}
