import {createChatProxy} from './chat_proxy';
import {findServer, UnreachableError} from './find_server';
import type {ChatBackend} from './host';
import {log} from './log';

const CHECK_INTERVAL_MS = 10_000;

/**
 * Creates a proxy for the chat server at an address, also while nothing answers there yet. Checks regularly whether it
 * answers, and writes a line when that changes. Throws a `UserError` if there is no chat server at the address.
 */
export async function connectToServer(address: string): Promise<ChatBackend> {
    let url = address;
    let proxy = createChatProxy(url);
    let isReachable = true;

    const check = async () => {
        const found = await findServer(address);
        if (found !== url) {
            url = found;
            proxy = createChatProxy(url);
        }
        if (!isReachable) {
            log(`The chat server answers: ${url}`);
        }
        isReachable = true;
    };
    const reportFailure = ({message}: Error) => {
        if (isReachable) {
            log(`${message}. Trying again until it answers.`);
        }
        isReachable = false;
    };

    await check().catch(error => {
        if (!(error instanceof UnreachableError)) {
            throw error;
        }
        reportFailure(error);
    });
    const timer = setInterval(() => check().catch(reportFailure), CHECK_INTERVAL_MS);
    return {
        fetch: (request, peer) => proxy.fetch(request, peer),
        upgrade: (request, socket, head) => proxy.upgrade(request, socket, head),
        close() {
            clearInterval(timer);
            return proxy.close();
        },
    };
}
