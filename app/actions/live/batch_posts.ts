import type {ServerMessage} from '@/client/server_message';
import {throttle} from '@/utils/throttle';

/** Users don't notice this delay between posts. */
const INTERVAL_MS = 100;

/**
 * Returns a function that passes messages to `handle`. New posts that arrive in a burst are passed together, in one
 * call for each channel, and before any later event. Storing a thousand posts together takes little more time than
 * storing ten.
 */
export function batchPosts(handle: (messages: ServerMessage[]) => void): (message: ServerMessage) => void {
    const postsByChannel = new Map<string, ServerMessage[]>();
    const enqueue = (messages: ServerMessage[]) => queueMicrotask(() => handle(messages));
    const flush = () => {
        postsByChannel.forEach(enqueue);
        postsByChannel.clear();
    };
    const flushSoon = throttle(flush, INTERVAL_MS);

    return message => {
        if (message.event === 'posted') {
            const channelId = message.broadcast?.channel_id ?? '';
            const posts = postsByChannel.get(channelId) ?? [];
            posts.push(message);
            postsByChannel.set(channelId, posts);
            flushSoon();
        } else {
            // The event may be about one of the delayed posts, which has to be stored first.
            flush();
            enqueue([message]);
        }
    };
}
