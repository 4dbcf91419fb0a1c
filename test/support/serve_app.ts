import {serveBuild} from '../../server/app_source';
import {startChatServer} from '../../server/chat/server';
import {startHost} from '../../server/host';

export interface ServeOptions {
    /** The folder of another build. */
    files?: string;
    /** Uses the chat server as one that runs elsewhere, with a site address of its own. */
    isServerElsewhere?: boolean;
    /** The address of an https proxy in front. */
    publicUrl?: string;
}

/** Starts a chat server with the small chat, and a host that serves the built app for it. */
export async function serveApp({files, isServerElsewhere, publicUrl}: ServeOptions = {}) {
    const server = await startChatServer({controls: true});
    const host = await startHost({
        server: isServerElsewhere ? server.url : server,
        publicUrl,
        app: serveBuild(files),
    });
    if (!isServerElsewhere) {
        server.controls.changeConfig({SiteURL: publicUrl ?? host.url});
    }
    return {
        ...server,
        /** The URL of the app, not that of the chat server. */
        url: host.url,
        async close() {
            await host.close();
            await server.close();
        },
    };
}
