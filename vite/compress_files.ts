import {readFile, writeFile} from 'node:fs/promises';
import {extname, join} from 'node:path';
import {promisify} from 'node:util';
import {brotliCompress, gzip} from 'node:zlib';
import type {Plugin} from 'vite';

const ENCODINGS = {br: promisify(brotliCompress), gz: promisify(gzip)};
const TEXTS = ['.css', '.js', '.json', '.svg'];

/**
 * Adds compressed copies of the text files in the build's folder "assets", such as "app.js.br". They are compressed
 * with the strongest settings, which would take too long for each request.
 */
export const compressFiles: Plugin = {
    name: 'compress-files',
    apply: 'build',
    writeBundle: {
        order: 'post',
        sequential: true,
        async handler({dir = ''}, bundle) {
            const files = Object.keys(bundle).filter(name => /^assets[/]/.test(name) && TEXTS.includes(extname(name)));
            await Promise.all(
                files.flatMap(name =>
                    Object.entries(ENCODINGS).map(async ([extension, compress]) => {
                        const path = join(dir, name);
                        await writeFile(`${path}.${extension}`, await compress(await readFile(path)));
                    }),
                ),
            );
        },
    },
};
