/*
 * Runs the emoji picker's selectors on the app's own emoji table and a small hand-made state. One
 * of the two custom emoji shares its name with a system emoji, so the cases show how both sources
 * merge, how the skin tone picks variants and what disabling custom emoji removes.
 */
import {expect, it} from 'vitest';
import type {GlobalState} from '@/store/state';
import {selectEmojisByName, selectEmojisBySection} from './emoji_picker';
import {selectEmojisCountFromReactions} from './emojis';

interface Given {
    skinTone?: string;
    recentEmojis?: string[];
    EnableCustomEmoji?: 'true' | 'false';
}

/**
 * The cast hides that the state has only the fields these selectors read. A selector that starts
 * to read another one needs it added here.
 */
const stateOf = ({skinTone, recentEmojis = [], EnableCustomEmoji = 'true'}: Given = {}) =>
    ({
        entities: {
            general: {config: {EnableCustomEmoji}},
            emojis: {customEmoji: {e1: {id: 'e1', name: 'sprig'}, e2: {id: 'e2', name: 'tada'}}},
            preferences: {myPreferences: skinTone ? {'emoji--emoji_skintone': {value: skinTone}} : {}},
        },
        views: {recentEmojis},
    }) as unknown as GlobalState;

const NAMES = ['thumbsup', 'thumbsup_dark_skin_tone', 'thumbsup_light_skin_tone', 'tada', 'halvane', 'sprig'];

it.each<[string, Given, string[]]>([
    ['without a skin tone', {}, ['thumbsup', 'tada', 'halvane', 'sprig']],
    ['with a skin tone', {skinTone: '1F3FF'}, ['thumbsup_dark_skin_tone', 'tada', 'halvane', 'sprig']],
    ['with an unknown skin tone', {skinTone: 'green'}, ['thumbsup', 'tada', 'halvane', 'sprig']],
    ['without custom emoji', {EnableCustomEmoji: 'false'}, ['thumbsup', 'tada', 'halvane']],
])('offers names %s', (_case, given, expected) => {
    const names = selectEmojisByName(stateOf(given));
    expect(NAMES.filter(name => names.includes(name))).toEqual(expected);
    // `tada` is both a system and a custom name, so joining the two lists without a set would
    // repeat it.
    expect(new Set(names).size).toBe(names.length);
    // The second state consists of new objects, so the names are computed again. The same array
    // comes back because `createIdsSelector` compares the content.
    expect(selectEmojisByName(stateOf(given))).toBe(names);
});

it('lists emoji in sections, with the skin tone of the user', () => {
    const sections = selectEmojisBySection(stateOf({skinTone: '1F3FB', recentEmojis: ['wave', 'tada']}));
    expect(sections[0]).toMatchObject({id: 'emoji_picker.recent', data: [{name: 'wave'}, {name: 'tada'}]});
    expect(sections[1]?.data[0]).toEqual({name: 'grinning', aliases: ['grinning']});
    expect(sections[2]?.data[0]).toEqual({name: 'wave_light_skin_tone', aliases: ['wave_light_skin_tone']});
    // `halvane` is in the table's own custom category, which precedes the custom emoji of the
    // state.
    expect(sections.at(-1)?.data.map(({name}) => name)).toEqual(['halvane', 'sprig', 'tada']);
    expect(sections.every(({data}) => data.length)).toBe(true);
    // With custom emoji disabled, `sprig` drops out of the recent ones, while `wave` stays as a
    // system emoji.
    const [recent] = selectEmojisBySection(stateOf({recentEmojis: ['sprig', 'wave'], EnableCustomEmoji: 'false'}));
    expect(recent?.data).toEqual([{name: 'wave'}]);
    expect(selectEmojisBySection(stateOf())[0]?.key).toBe('smileys-emotion');
});

it('counts the different emoji among reactions', () => {
    const reaction = (user_id: string, emoji_name: string) => ({user_id, emoji_name, post_id: 'p'});
    // Two users chose `tada`, which counts once, so three reactions give 2.
    const reactions = {a: reaction('ada', 'tada'), b: reaction('ben', 'tada'), c: reaction('ada', 'eyes')};
    expect([reactions, undefined].map(selectEmojisCountFromReactions)).toEqual([2, 0]);
});
