import {createHash} from 'node:crypto';

/**
 * What the app's pages may load and run: scripts come from their own files alone. Messages show pictures from anywhere,
 * and plugins may bring pages of other sites.
 */
const POLICY: Record<string, string> = {
    'default-src': "'self'",
    'style-src': "'self'",
    'img-src': "'self' http: https: blob: data:",
    'media-src': "'self' http: https: blob: data:",
    'connect-src': "'self' https: wss: blob: data:",
    'frame-src': "'self' http: https: blob:",
    'object-src': "'none'",
    'base-uri': "'none'",
    'form-action': "'self'",
    'frame-ancestors': "'none'",
};

/** The policy of a page, which may hold styles of its own but no scripts. */
export function pagePolicy(page = ''): string {
    const styles = Array.from(page.matchAll(/<style>(.*?)<\/style>/gs), ([, style = '']) => style);
    const hashes = styles.map(style => ` 'sha256-${createHash('sha256').update(style).digest('base64')}'`);
    return Object.entries({...POLICY, 'style-src': POLICY['style-src'] + hashes.join('')})
        .map(([name, sources]) => `${name} ${sources}`)
        .join('; ');
}
