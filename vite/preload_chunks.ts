import type {Plugin} from 'vite';

/**
 * Adds links for the chunks with these names to the app's page. Without the links, the browser would find them one after
 * another. The page appears when its script has run, which sets its colour.
 */
export const preloadChunks = (names: string[]): Plugin => ({
    name: 'preload-first',
    apply: 'build',
    transformIndexHtml: {
        order: 'post',
        handler(html, {path, bundle = {}}) {
            if (path !== '/index.html') {
                return [];
            }
            const chunks = Object.values(bundle).filter(file => file.type === 'chunk' && names.includes(file.name));
            return {
                html: html.replace('<script type="module"', '$& blocking="render"'),
                tags: chunks.map(({fileName}) => ({
                    tag: 'link',
                    attrs: {rel: 'modulepreload', crossorigin: true, href: `/${fileName}`},
                    injectTo: 'head',
                })),
            };
        },
    },
});
