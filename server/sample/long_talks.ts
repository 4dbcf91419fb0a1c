/*
 * Generates the bulky talks of a stage from short word lists, a seeded random function and fixed
 * time steps. `dailyReports` and `endlessThread` only build `Line` objects, with `ago` as the
 * distance back from the present in milliseconds. `longTalks` passes them to `teamChannel` and
 * joins the happenings of both channels in one list.
 */
import {type Happening, type Stage, teamChannel} from './conversations';
import {DAY, HOUR, MINUTE, seeded} from './history';
import type {Line} from './script';

const DID = [
    'Finished the sync of rooms',
    'Soldered twelve probes, burnt one finger',
    'Talked to Greenport about halls 5 and 6',
    'Reviewed the new onboarding',
    'Fixed the wrong time zone in the charts',
    'Wrote tests for the offline mode',
    'Cleaned up the icons',
    'Mostly meetings',
];
const WILL = [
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

/** Half a year of short reports, five every working day. */
function dailyReports(present: number, random: () => number): Line[] {
    const any = (texts: readonly string[]) => texts[Math.floor(random() * texts.length)];
    // Counts down from 182 to 1, so the oldest day comes first and even the newest report is
    // almost a day old.
    const days = Array.from({length: WORKING_WEEKS * 7}, (_, i) => WORKING_WEEKS * 7 - i);
    const isWorkday = (ago: number) => ![0, 6].includes(new Date(present - ago * DAY).getDay());
    // Reports of one day are 4 minutes apart in the order of `TEAM`: ben writes first and maya 16
    // minutes later.
    return days.filter(isWorkday).flatMap(day =>
        TEAM.map((who, i) => ({
            ago: day * DAY - i * 4 * MINUTE,
            who,
            text: `${any(DID)}. Today: ${any(WILL)}.`,
            isReply: false,
            notes: [],
        })),
    );
}

const NAMES = 'Mowgli Clippy Lawnardo Grassius Mowana Snippet Cutie Trim Blade Daisy Turf Hedgehog'.split(' ');
const VOTERS = 'ben leo grace ines sam alma noah zoe felix ravi hana jules maya'.split(' ');
const REPLIES = 240;

/** A question that everybody had an opinion about. */
function endlessThread(random: () => number): Line[] {
    const reply = (_: unknown, i: number): Line => {
        const name = NAMES[Math.floor(random() * NAMES.length)];
        const text = [
            `${name}!`,
            `Not ${name} again.`,
            `${name}, and that is my last word.`,
            `I could live with ${name}.`,
        ][i % 4];
        const who = VOTERS[(i * 5) % VOTERS.length] ?? '';
        // Later replies have a smaller `ago`. The last one, with `i` at 239, comes 2151 minutes
        // after the first, which is still about 36 hours before the present.
        return {ago: 3 * DAY - i * 9 * MINUTE, who, text: `${i + 1}. ${text}`, isReply: true, notes: []};
    };
    const question = 'The robot mower needs a name. One idea each, please, and let us keep this short.';
    // The question is an hour older than the first reply, so it stays ahead of the replies when
    // sorted by time.
    return [
        {ago: 3 * DAY + HOUR, who: 'alma', text: question, isReply: false, notes: [['robot', ['noah', 'sam']]]},
        ...Array.from({length: REPLIES}, reply),
    ];
}

/** Talks that nobody wants to write down by hand: a channel of hundreds of posts and a thread of hundreds of replies. */
export function longTalks(stage: Stage): Happening[] {
    // The calls below share this sequence, so swapping them would change the texts of both talks.
    const random = seeded(7);
    const daily = {
        title: 'Daily',
        began: `${WORKING_WEEKS * 7 + 1} days ago by ben`,
        members: TEAM.join(' '),
        purpose: 'What was done, and what comes next',
    };
    return [
        ...teamChannel(stage, 'product', 'daily', {
            about: daily,
            lines: dailyReports(stage.present, random),
            moves: [],
        }),
        ...teamChannel(stage, 'larkfield', 'off-topic', {about: {}, lines: endlessThread(random), moves: []}),
    ];
}
