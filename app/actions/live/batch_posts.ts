import {throttle} from '@/utils/throttle';
import type {ServerMessage} from './server_message';

/** A delay that users don't notice in posts that follow one another. */
const INTERVAL_MS = 100;

/**
 * Returns a function that passes on messages in their order. New posts that arrive in a burst are passed on together, one
 * call for each channel: storing a thousand posts at once costs little more than storing ten.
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
            // The event may be about one of the waiting posts, which has to be in the store by then.
            flush();
            enqueue([message]);
        }
    };
}
