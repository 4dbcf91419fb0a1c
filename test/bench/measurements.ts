/*
 * Maps the names for the command line to functions that measure, each with its goal and the words
 * for the output. The entries run and print in the order written here, whatever the order of the
 * arguments, and descriptions such as "the same below 4,000 characters" or "all the work for it"
 * only make sense after the line before them. Some entries are two views of one memoized run:
 * `arrivals` and `requests` read the cost and the requests of the same thousand posts, and the
 * three entries for frames share one fling.
 */
import type {Bench} from './bench';
import * as calls from './calls';
import * as composer from './composer';
import * as launch from './launch';
import * as live from './live_events';
import * as list from './message_list';
import * as screens from './screens';
import * as selectors from './selectors';
import * as suggestions from './suggestions';
import * as switching from './switching';

/**
 * Lower is better for every entry, because a figure passes when it is at most `toReach`. The goal,
 * the figure and `unit` must therefore agree: `whiteFrames` returns a percentage, so 5 blank
 * frames of 200 give 2.5, which passes its goal of 3.
 */
export interface Measurement {
    /** The description in the output. */
    what: string;
    /** The highest figure that is good enough. Where that was out of reach, what was reached plus 25 %. */
    toReach: number;
    /** Milliseconds by default. */
    unit?: string;
    /**
     * All chosen entries get the same bench, so each must cope with what earlier ones left in the
     * app. A rejected promise ends the whole run: when `olderPosts` throws because the list moved,
     * the entries after it are not measured.
     */
    measure: (bench: Bench) => Promise<number>;
}

/* Multiples of what the browser needs at least, because the speed of the machine varies. */
const STATIC_ROWS = '× static rows';
/**
 * A unit is only printed and converts nothing, so the function has to return the multiple itself.
 * `openList`, for example, divides the time for opening a channel by that for its static rows: 36
 * ms against 10 ms is 3.6, within 3.8. `letterWithSuggestions` has no unit, so its 25 means
 * milliseconds, unlike the goals of `letter` and `letterInLongText`.
 */
const EMPTY_PAGE = "× an empty page's text field";

/** All measurements by the names for the command line: `npm run bench -- typing start`. */
export const measurements: Record<string, Measurement> = {
    typing: {what: 'a typing event', toReach: 10.5, measure: live.typing},
    status: {what: 'a status event', toReach: 8, measure: live.status},
    post: {
        what: 'a post received, stored and written to the device, without drawing it',
        toReach: 17,
        measure: live.post,
    },
    arrivals: {what: '1,000 posts that arrive together', toReach: 1350, measure: live.arrivals},
    requests: {what: 'what they ask of the server', toReach: 5, unit: 'requests', measure: live.arrivalRequests},
    start: {
        what: 'start to stored content, with 5,000 profiles and 170 channels',
        toReach: 1200,
        measure: launch.start,
    },
    firstLoad: {
        what: 'first load at 1.6 Mbit/s and 150 ms, until the form to sign in',
        toReach: 2000,
        measure: launch.firstLoad,
    },
    receivePost: {what: 'a post taken into a store of 50,000', toReach: 0.1, measure: selectors.receivePost},
    readSidebar: {what: 'the list of channels read after it', toReach: 0.5, measure: selectors.readSidebar},
    readChannel: {what: 'the open channel read after it', toReach: 0.1, measure: selectors.readChannel},
    openList: {
        what: 'a stored channel of 60 posts, until its view is filled',
        toReach: 3.8,
        unit: STATIC_ROWS,
        measure: list.openChannel,
    },
    openListWork: {what: 'all the work for it', toReach: 4, unit: STATIC_ROWS, measure: list.openChannelWork},
    switchChannel: {
        what: 'from a tap in the drawer to the messages of a stored channel',
        toReach: 200,
        measure: switching.switchChannel,
    },
    switchBeside: {
        what: 'the same from the sidebar beside the channel',
        toReach: 165,
        measure: switching.switchBeside,
    },
    arrival: {
        what: 'a post that arrives in the open channel',
        toReach: 4.2,
        unit: STATIC_ROWS,
        measure: list.arrival,
    },
    olderPosts: {what: '60 older posts put in front, until the first frame', toReach: 110, measure: list.olderPosts},
    slowFrames: {
        what: 'frames over 17 ms in a fling through 5,000 posts',
        toReach: 19,
        unit: '%',
        measure: list.slowFrames,
    },
    longFrames: {what: 'frames over 50 ms in it', toReach: 7, unit: '%', measure: list.longFrames},
    whiteFrames: {what: 'frames with white in it', toReach: 3, unit: '%', measure: list.whiteFrames},
    letter: {what: 'from a key to its letter', toReach: 4, unit: EMPTY_PAGE, measure: composer.letter},
    letterInLongText: {
        what: 'the same below 4,000 characters',
        toReach: 1.5,
        unit: EMPTY_PAGE,
        measure: composer.letterInLongText,
    },
    letterWithSuggestions: {
        what: 'the same while people are suggested',
        toReach: 25,
        measure: suggestions.letterWithSuggestions,
    },
    suggestPeople: {
        what: 'suggestions for "@a" in a channel of 5,000 people',
        toReach: 50,
        measure: suggestions.suggestPeople,
    },
    send: {what: 'from "Send" to the message in the list', toReach: 85, measure: composer.send},
    beginDrawer: {what: 'from a press to the first frame of the drawer', toReach: 25, measure: screens.beginDrawer},
    searchDrawer: {what: "from a key to its letter in the drawer's search", toReach: 30, measure: screens.searchDrawer},
    openThread: {what: 'from a press to a stored thread of 200 replies', toReach: 200, measure: screens.openThread},
    searchKey: {what: 'from a key to its letter in the search for messages', toReach: 20, measure: screens.searchKey},
    joinCall: {what: 'from a tap on "Join Call" to the first sound', toReach: 500, measure: calls.joinCall},
    drawResults: {what: '60 messages that were found', toReach: 100, measure: screens.drawResults},
};
