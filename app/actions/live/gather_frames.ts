import {gather} from '@/utils/gather';
import type {Frame} from './server_frame';

/**
 * Hands over frames as they come, but posts that come one upon another together, channel by channel: a thousand taken in
 * at once cost little more than ten.
 */
export function gatherFrames(answer: (frames: Frame[]) => void): (frame: Frame) => void {
    const posted = new Map<string, Frame[]>();
    let answered = Promise.resolve();
    /** What comes after posts may be about them: by then they are in the store. */
    const answerInOrder = (frames: Frame[]) => {
        answered = answered.then(() => {
            answer(frames);
        });
    };
    const answerPosts = () => {
        posted.forEach(answerInOrder);
        posted.clear();
    };
    const answerTogether = gather(answerPosts);

    return frame => {
        if (frame.event === 'posted') {
            const channelId = frame.broadcast?.channel_id ?? '';
            const waiting = posted.get(channelId) ?? [];
            waiting.push(frame);
            posted.set(channelId, waiting);
            answerTogether();
        } else {
            answerPosts();
            answerInOrder([frame]);
        }
    };
}
