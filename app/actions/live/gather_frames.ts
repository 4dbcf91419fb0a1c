import {gather} from '@/utils/gather';
import type {Frame} from './server_frame';

/**
 * Hands over frames as they come, but posts that come one upon another together, channel by channel: a thousand taken in
 * at once cost little more than ten.
 */
export function gatherFrames(answer: (frames: Frame[]) => void): (frame: Frame) => void {
    const posted = new Map<string, Frame[]>();
    const answerPosts = () => {
        const waiting = [...posted.values()];
        posted.clear();
        waiting.forEach(answer);
    };
    const answerTogether = gather(answerPosts);

    return frame => {
        if (frame.event === 'posted') {
            const channelId = frame.broadcast?.channel_id ?? '';
            const waiting = posted.get(channelId);
            waiting ? waiting.push(frame) : posted.set(channelId, [frame]);
            answerTogether();
        } else if (posted.size) {
            answerPosts();
            // It may be about one of these posts, which are in the store by then.
            queueMicrotask(() => answer([frame]));
        } else {
            answer([frame]);
        }
    };
}
