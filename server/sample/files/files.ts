/*
 * Collects the attachments of the sample in memory, as a map from file name to content. Pictures,
 * PDFs and text documents are generated, and only the recordings are read from disk. `createFiles`
 * first gathers all of them as pairs of a name and bytes, or a promise of bytes, and then adds the
 * image information to each. Names must differ across all four sources, because a later file
 * replaces an earlier one of the same name in the map.
 */
import {readdirSync, readFileSync} from 'node:fs';
import {readImageInfo} from '../../chat/images';
import type {NewFile} from '../../chat/rules/files';
import {writePdf} from './pdf';
import {drawPictures} from './pictures';

/**
 * Makes one row for each quarter of an hour of a day, 96 in total. Row 37 is 09:15: 37 / 4 rounds
 * down to 9, and the remainder 1 gives 15 minutes.
 */
const createReadings = (): string => {
    const rows = Array.from({length: 96}, (_, i) => {
        const hour = String(Math.floor(i / 4)).padStart(2, '0');
        const minute = String((i % 4) * 15).padStart(2, '0');
        // The soil dries by 0.11 per row and jumps up by 9 after row 60, as if watered. Row 60
        // (15:00) shows 27.4 and row 61 shows 36.3.
        const moisture = 34 - i * 0.11 + (i > 60 ? 9 : 0);
        // A wave between 14 and 24 degrees, which passes 19 at row 30 (07:30) and peaks near row
        // 54 (13:30).
        const warmth = 19 + 5 * Math.sin((i - 30) / 15);
        // The signal is weak in rows 7, 38 and 69, at 01:45, 09:30 and 17:15.
        return `${hour}:${minute},${moisture.toFixed(1)},${warmth.toFixed(1)},${i % 31 === 7 ? 'weak' : 'good'}`;
    });
    return ['time,moisture %,temperature C,signal', ...rows].join('\n');
};

/**
 * Each text starts right after its backtick, since a line break there would become an empty first
 * line of the file. The lines aren't indented for the same reason.
 */
const DOCUMENTS: Record<string, () => string> = {
    'greenhouse-4-readings.csv': createReadings,
    'launch-checklist.md': () => `# Launch of Sprig 3

- [x] Certificates for the radio module
- [x] Packaging signed off
- [ ] Store pages in 12 languages
- [ ] App 4.0 in both stores
- [ ] Support articles reviewed by Priya

| When | What | Who |
| --- | --- | --- |
| two weeks before | press samples leave Hamburg | Emil |
| one week before | price list goes out | Lucia |
| the day | newsletter at 10:00 | Hana |
`,
    'calibrate.py': () => `"""Finds the dry and the wet end of a probe's scale."""

def calibrate(samples, dry=0.05, wet=0.95):
    ordered = sorted(samples)
    low = ordered[int(len(ordered) * dry)]
    high = ordered[int(len(ordered) * wet)]
    if high - low < 80:
        raise ValueError("The probe has not seen water yet.")
    return low, high


def moisture(raw, low, high):
    return min(max((raw - low) / (high - low), 0), 1) * 100
`,
    'sync-crash.log': () => `09:41:07 sync  start, 214 changes waiting
09:41:07 sync  batch 1 of 5 sent
09:41:08 store write took 48 ms
09:41:09 sync  batch 2 of 5 sent
09:41:09 sync  answer 409: reading 8841 exists
09:41:09 sync  ERROR no rule for a reading that exists
09:41:09 app   restarting
`,
    'support-answers.txt': () => `Sensor does not show up
Hold the button for five seconds until the light turns blue, then open "Add a sensor".

Readings jump after watering
That is normal for about twenty minutes. The app waits before it sends an alert.

Battery empty after a month
Ask for the serial number. Sensors from the first batch get a free replacement.
`,
};

/**
 * The first string becomes the heading of the page and an empty string leaves a blank line.
 * `writePdf` doesn't wrap, so long sentences are split by hand.
 */
const PDFS: Record<string, readonly string[]> = {
    'sprig-3-datasheet.pdf': [
        'Sprig 3',
        'Soil moisture, temperature and light in one probe.',
        '',
        'Length          182 mm',
        'Weight          64 g',
        'Battery         18 months, replaceable',
        'Range           120 m in the open, 40 m through glass',
        'Protection      IP67',
        'Colours         chalk, moss, clay',
    ],
    'greenport-agreement.pdf': [
        'Pilot agreement with Greenport',
        '240 sensors in four greenhouses, from March to October.',
        '',
        'Readings belong to Greenport. Larkfield may use them without names',
        'to improve its forecasts.',
        '',
        'Both sides meet every second Thursday.',
    ],
    'canteen-week.pdf': [
        'This week in the canteen',
        'Monday          lentil soup, rye bread',
        'Tuesday         gnocchi with sage',
        'Wednesday       vegetable curry',
        'Thursday        fish or halloumi, potatoes',
        'Friday          pizza from the garden oven',
    ],
};

/** The folder with a video and a sound. All other files are created at the start. */
const RECORDINGS = new URL('recordings/', import.meta.url);

/** Creates the files that conversations can attach, by name. */
export async function createFiles(): Promise<ReadonlyMap<string, NewFile>> {
    // The folder is read without its subfolders, and each entry must be a file, because
    // `readFileSync` throws for a folder.
    const contents: Array<[name: string, content: Uint8Array | Promise<Uint8Array>]> = [
        ...drawPictures(),
        ...Object.entries(PDFS).map(([name, lines]): [string, Uint8Array] => [name, writePdf(lines)]),
        ...Object.entries(DOCUMENTS).map(([name, write]): [string, Uint8Array] => [
            name,
            new TextEncoder().encode(write()),
        ]),
        ...readdirSync(RECORDINGS).map((name): [string, Uint8Array] => [name, readFileSync(new URL(name, RECORDINGS))]),
    ];
    // All files are processed at the same time. If one fails, `Promise.all` rejects and there is
    // no map at all.
    const files = contents.map(async ([name, creating]): Promise<[string, NewFile]> => {
        const content = await creating;
        return [name, {name, content, image: await readImageInfo(content)}];
    });
    return new Map(await Promise.all(files));
}
