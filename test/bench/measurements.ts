import type {Bench} from './bench';
import * as composer from './composer';
import * as launch from './launch';
import * as live from './live_events';
import * as list from './message_list';
import * as selectors from './selectors';

export interface Measurement {
    what: string;
    toReach: number;
    unit?: string;
    measure: (bench: Bench) => Promise<number>;
}

/** Every figure that is watched, by the name that chooses it. */
export const measurements: Record<string, Measurement> = {
    typing: {what: 'a typing event', toReach: 3, measure: live.typing},
    status: {what: 'a status event', toReach: 3, measure: live.status},
    post: {
        what: 'a post received, stored and written to the device, without drawing it',
        toReach: 10,
        measure: live.post,
    },
    arrivals: {what: '1,000 posts that arrive together', toReach: 1000, measure: live.arrivals},
    requests: {what: 'what they ask of the server', toReach: 5, unit: 'requests', measure: live.arrivalRequests},
    start: {
        what: 'start to stored content, with 5,000 profiles and 170 channels',
        toReach: 1000,
        measure: launch.start,
    },
    receivePost: {what: 'a post taken into a store of 50,000', toReach: 0.1, measure: selectors.receivePost},
    readSidebar: {what: 'the list of channels read after it', toReach: 0.5, measure: selectors.readSidebar},
    readChannel: {what: 'the open channel read after it', toReach: 0.1, measure: selectors.readChannel},
    openList: {what: 'a stored channel of 60 posts, until its view is filled', toReach: 60, measure: list.openChannel},
    openListWork: {what: 'all the work for it', toReach: 130, measure: list.openChannelWork},
    arrival: {what: 'a post that arrives in the open channel', toReach: 25, measure: list.arrival},
    olderPosts: {what: '60 older posts put in front, until the first frame', toReach: 30, measure: list.olderPosts},
    slowFrames: {
        what: 'frames over 17 ms in a fling through 5,000 posts',
        toReach: 15,
        unit: '%',
        measure: list.slowFrames,
    },
    longFrames: {what: 'frames over 50 ms in it', toReach: 1, unit: '%', measure: list.longFrames},
    whiteFrames: {what: 'frames with white in it', toReach: 3, unit: '%', measure: list.whiteFrames},
    letter: {what: 'from a key to its letter', toReach: 16, measure: composer.letter},
    letterInLongText: {what: 'the same below 4,000 characters', toReach: 16, measure: composer.letterInLongText},
    send: {what: 'from "Send" to the message in the list', toReach: 50, measure: composer.send},
};
