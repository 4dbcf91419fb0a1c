/*
 * Checks how `Navigation` keeps a press until a handler for its key is added.
 */
import {expect, it, vi} from 'vitest';
import {Navigation} from './service';

it('passes a press on a button of a screen that is still loading to that screen, once', () => {
    const [other, handle] = [vi.fn(), vi.fn()];
    Navigation.pressButton({key: 2, buttonId: 'logout'});
    Navigation.handleButtons(1, other);
    // Gets the stored press while being added, and is removed right after.
    Navigation.handleButtons(2, handle)();
    Navigation.handleButtons(2, handle);
    expect(handle.mock.calls).toEqual([['logout']]);
    expect(other).not.toHaveBeenCalled();
});
