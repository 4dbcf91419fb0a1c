/*
 * Fills two channels with generated history: months of daily reports in one, a single very long
 * thread in the other. Both generators return `Line` objects whose `ago` counts milliseconds back
 * from the present, so larger values are older. `createChannelEvents` turns the lists into events,
 * which `sampleChat` sorts by age and runs among the others.
 */
import {createChannelEvents, type SampleContext, type SampleEvent} from './conversations';
import {createSeededRandom, DAY_MS, HOUR_MS, MINUTE_MS} from './history';
import type {Line} from './script';

const REPORTS = [
    'Finished the sync of rooms',
    'Soldered twelve probes, burnt one finger',
    'Talked to Greenport about halls 5 and 6',
    'Reviewed the new onboarding',
    'Fixed the wrong time zone in the charts',
    'Wrote tests for the offline mode',
    'Cleaned up the icons',
    'Mostly meetings',
];
const PLANS = [
    'the battery forecast',
    'the release notes',
    'a small fix for the login on old phones',
    'the second batch of probes',
    'user interviews, three of them',
    'the same again, it was not finished after all',
    'sketches for the widget',
];
const TEAM = ['ben', 'leo', 'grace', 'ines', 'maya'];
const WORKING_WEEKS = 26;

/** Creates half a year of short posts, five for each working day. */
function createDailyReports(present: number, random: () => number): Line[] {
    // `random` has to stay below 1, or the index would run past the end. A value of 0.5 picks
    // index 4 of the eight reports and index 3 of the seven plans.
    const pickRandom = (texts: readonly string[]) => texts[Math.floor(random() * texts.length)];
    const days = Array.from({length: WORKING_WEEKS * 7}, (_, i) => WORKING_WEEKS * 7 - i);
    // `getDay` counts from Sunday as 0 to Saturday as 6 in the time zone of the process, so that
    // zone decides which days drop out.
    const isWorkday = (ago: number) => ![0, 6].includes(new Date(present - ago * DAY_MS).getDay());
    return days.filter(isWorkday).flatMap(day =>
        TEAM.map((username, i) => ({
            ago: day * DAY_MS - i * 4 * MINUTE_MS,
            username: username,
            text: `${pickRandom(REPORTS)}. Today: ${pickRandom(PLANS)}.`,
            isReply: false,
            notes: [],
        })),
    );
}

const NAMES = 'Mowgli Clippy Lawnardo Grassius Mowana Snippet Cutie Trim Blade Daisy Turf Hedgehog'.split(' ');
const VOTERS = 'ben leo grace ines sam alma noah zoe felix ravi hana jules maya'.split(' ');
const REPLY_COUNT = 240;

/** Creates a thread with hundreds of replies. */
function createLongThread(random: () => number): Line[] {
    const reply = (_: unknown, i: number): Line => {
        const name = NAMES[Math.floor(random() * NAMES.length)];
        const text = [
            `${name}!`,
            `Not ${name} again.`,
            `${name}, and that is my last word.`,
            `I could live with ${name}.`,
        ][i % 4];
        // Steps of 5 through 13 names reach each name once before one repeats, because 5 and 13
        // share no factor. The thread starts with ben, alma, hana and grace.
        const username = VOTERS[(i * 5) % VOTERS.length] ?? '';
        return {ago: 3 * DAY_MS - i * 9 * MINUTE_MS, username, text: `${i + 1}. ${text}`, isReply: true, notes: []};
    };
    const question = 'The robot mower needs a name. One idea each, please, and let us keep this short.';
    return [
        {
            ago: 3 * DAY_MS + HOUR_MS,
            username: 'alma',
            text: question,
            isReply: false,
            notes: [['robot_face', ['noah', 'sam']]],
        },
        ...Array.from({length: REPLY_COUNT}, reply),
    ];
}

/** Returns the events that create a channel with hundreds of posts, and a thread with hundreds of replies. */
export function createLongConversationEvents(context: SampleContext): SampleEvent[] {
    // Both generators draw from this one sequence. The reports take two numbers each before the
    // thread takes its first, so another member in `TEAM` also changes the mower names.
    const random = createSeededRandom(7);
    // The channel begins 183 days ago, a day before the oldest possible report.
    const daily = {
        title: 'Daily',
        began: `${WORKING_WEEKS * 7 + 1} days ago by ben`,
        members: TEAM.join(' '),
        purpose: 'What was done, and what comes next',
    };
    return [
        ...createChannelEvents(context, 'product', 'daily', {
            about: daily,
            lines: createDailyReports(context.present, random),
            moves: [],
        }),
        ...createChannelEvents(context, 'larkfield', 'off-topic', {
            about: {},
            lines: createLongThread(random),
            moves: [],
        }),
    ];
}
