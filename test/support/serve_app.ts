import {serveBuild} from '../../server/app_source';
import {startChatServer} from '../../server/chat/server';
import {startHost} from '../../server/host';

/**
 * Starts a chat server with the small chat, and a host that serves the built app for it. `files` is the folder of
 * another build.
 */
export async function serveApp(files?: string) {
    const server = await startChatServer({controls: true});
    const host = await startHost({server, app: serveBuild(files)});
    server.controls.changeConfig({SiteURL: host.url});
    return {
        ...server,
        /** The URL of the app, not that of the chat server. */
        url: host.url,
        close: host.close,
    };
}
