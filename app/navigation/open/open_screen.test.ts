/*
 * Checks that a second app form gets a layer of its own instead of replacing the properties of the
 * first.
 */
import {expect, it} from 'vitest';
import {showAppForm} from '@/apps/show_app_form';
import type {Services} from '@/services';
import {Navigation} from '../service';
import {openScreen} from './open_screen';

it('opens a form above the one that the user is filling in', () => {
    // Stands in for `dispatch` and `getState`, and fails the test if either is called.
    const unused = expect.fail as never;
    for (const title of ['Order', 'Water']) {
        showAppForm({title}, {path: '/submit', context: {app_id: 'garden'}})(unused, unused, {openScreen} as Services);
    }
    const titles = Navigation.getState().layers.map(({screens}) => screens[0]?.options.topBar?.title);
    expect(titles.slice(-2)).toEqual(['Order', 'Water']);
});
