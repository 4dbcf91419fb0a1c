import {createMiddleware} from 'hono/factory';

/** Plugins recognise the app by these headers. */
const APP_HEADERS = {
    'x-mobile-app': 'halvane',
    'user-agent':
        'Mozilla/5.0 (Linux; Android 10; Android SDK built for x86 Build/LMY48X) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/81.0.4044.117 Mobile Safari/608.2.11',
};

/**
 * Adds the app's headers to the request for a plugin's page. The app shows it in a frame, whose headers it can't choose.
 * Browsers send "Sec-Fetch-Dest" only over https. Over http, every HTML page counts as one in a frame.
 */
export const addPluginPageHeaders = createMiddleware(async (c, next) => {
    const headers = c.req.header();
    const destination = headers['sec-fetch-dest'];
    const isInFrame = destination ? destination === 'iframe' : headers.accept?.startsWith('text/html');
    if (c.req.method === 'GET' && isInFrame) {
        const {url, signal} = c.req.raw;
        c.req.raw = new Request(url, {headers: {...headers, ...APP_HEADERS}, signal});
    }
    await next();
});
