import {UserError} from './options';

/** Throws a `UserError` with a version of Node.js, or in a folder, that the build doesn't support. */
export function checkRequirements(): void {
    const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
    // "engines" in package.json has the same versions.
    if (!(major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19))) {
        throw new UserError(`Corvantis needs Node.js 20.19, or 22.12 or later. This is ${process.version}.`);
    }
    if (process.cwd().includes('#')) {
        throw new UserError(`The app can't be built in a folder with "#" in its path: ${process.cwd()}`);
    }
}
