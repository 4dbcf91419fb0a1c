import {builtApp} from '../../server/app_source';
import {startChatServer} from '../../server/chat/server';
import {startHost} from '../../server/host';

/** The built app as users get it, in front of a chat server of its own with the small content. */
export async function serveApp(files?: string) {
    const server = await startChatServer({controls: true});
    const host = await startHost({server, app: builtApp(files)});
    server.controls.changeConfig({SiteURL: host.url});
    return {
        ...server,
        /** Where the app is opened; the chat server's own address without an app is of no use to a browser. */
        url: host.url,
        close: host.close,
    };
}
