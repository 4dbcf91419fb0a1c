/*
 * Checks how stored preference texts, server settings and defaults combine into the values that
 * the selectors return. Each case builds a small state with its own preferences and config, and
 * passes it straight to a selector, so no store or reducer takes part. Where the server can
 * overrule the user, the cases run through the user's choices under each server setting.
 */
import {describe, expect, it} from 'vitest';
import type {ClientConfig} from '@/model/server';
import type {GlobalState} from '@/store/state';
import {
    getBool,
    getDirectShowPreferences,
    getInt,
    getNewSidebarPreference,
    getSidebarPreferences,
    getTeammateNameDisplaySetting,
    getVisibleTeammate,
    isCollapsedThreadsEnabled,
} from './preferences';

/**
 * Keys have the form "category--name", and the name is cut from the key, so
 * "direct_channel_show--" gives a record with an empty name. The cast is needed because only the
 * parts of the state that these selectors read are filled in.
 */
const state = (preferences: Record<string, string> = {}, config: ClientConfig = {}, serverVersion = '5.37.0') =>
    ({
        entities: {
            general: {config, serverVersion},
            preferences: {
                myPreferences: Object.fromEntries(
                    Object.entries(preferences).map(([key, value]) => [key, {name: key.split('--')[1], value}]),
                ),
            },
        },
    }) as unknown as GlobalState;

it('reads flags and numbers from texts', () => {
    // Only the exact text "false" turns a flag off, so "False" counts as on. Numbers are parsed up
    // to the first character that doesn't fit: "20px" gives 20, while "x" gives no number and
    // leads to the default.
    const stored = state({'a--flag': 'False', 'a--off': 'false', 'a--size': '20px', 'a--text': 'x'});
    expect([getBool(stored, 'a', 'flag'), getBool(stored, 'a', 'off', true), getBool(stored, 'a', 'none')]).toEqual([
        true,
        false,
        false,
    ]);
    expect([getInt(stored, 'a', 'size'), getInt(stored, 'a', 'text', 7), getInt(stored, 'a', 'none', 7)]).toEqual([
        20, 7, 7,
    ]);
});

it('lists the shown teammates, and keeps the list while other preferences change', () => {
    // Only "u" is listed: "v" is switched off, and the last record has no name that could serve as
    // a user id.
    const shown = {
        'direct_channel_show--u': 'true',
        'direct_channel_show--v': 'false',
        'direct_channel_show--': 'true',
    };
    const before = state(shown);
    // Copies the map but keeps its records, so the selector has to compare the records, not the
    // map, to return the same list.
    const after = {
        entities: {...before.entities, preferences: {myPreferences: {...before.entities.preferences.myPreferences}}},
    };
    const list = getDirectShowPreferences(before);
    expect(getVisibleTeammate(before)).toEqual(['u']);
    expect(getDirectShowPreferences(after as GlobalState)).toBe(list);
});

describe('collapsed reply threads', () => {
    // The three flags are the results for a user who chose nothing, "on" and "off", in that order.
    it.each([
        ['disabled', false, false, false],
        ['default_off', false, true, false],
        ['default_on', true, true, false],
        ['always_on', true, true, true],
    ])('with the setting %s', (CollapsedThreads, ...expected) => {
        // An empty choice leaves the preference out altogether, so that the default derived from
        // the server's setting applies.
        const enabled = ['', 'on', 'off'].map(chosen =>
            isCollapsedThreadsEnabled(
                state(chosen ? {'display_settings--collapsed_reply_threads': chosen} : {}, {
                    CollapsedThreads,
                    FeatureFlagCollapsedThreads: 'true',
                }),
            ),
        );
        expect(enabled).toEqual(expected);
    });

    it('need the feature flag', () => {
        expect(isCollapsedThreadsEnabled(state({}, {CollapsedThreads: 'always_on'}))).toBe(false);
    });
});

it.each([
    [undefined, [false, false, false]],
    ['disabled', [false, false, false]],
    ['default_on', [true, true, false]],
    ['default_off', [false, true, false]],
])('categories in the sidebar with the setting %s', (ExperimentalChannelSidebarOrganization, expected) => {
    // Here the empty choice is stored as an empty text, which the selector treats like a missing
    // preference.
    const chosen = ['', 'true', 'false'].map(value =>
        getNewSidebarPreference(
            state({'sidebar_settings--channel_sidebar_organization': value}, {ExperimentalChannelSidebarOrganization}),
        ),
    );
    expect(chosen).toEqual(expected);
});

it("uses the user's name format unless the server has locked it", () => {
    const chosen = {'display_settings--name_format': 'full_name'};
    const config = {TeammateNameDisplay: 'nickname_full_name'};
    expect(getTeammateNameDisplaySetting(state(chosen, config))).toBe('full_name');
    expect(getTeammateNameDisplaySetting(state(chosen, {...config, LockTeammateNameDisplay: 'true'}))).toBe(
        'nickname_full_name',
    );
    expect(getTeammateNameDisplaySetting(state())).toBe('username');
});

// "{" isn't valid JSON, so the defaults apply as a whole. Of these, only `unreads_at_top` depends
// on another preference, `show_unread_section`.
it('uses the default sidebar preferences when the stored ones are invalid', () => {
    const usual = {grouping: 'by_type', unreads_at_top: 'true', favorite_at_top: 'true', sorting: 'alpha'};
    expect(
        getSidebarPreferences(state({'sidebar_settings--': '{', 'sidebar_settings--show_unread_section': 'true'})),
    ).toEqual(usual);
});
