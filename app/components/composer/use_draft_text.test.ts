/*
 * Checks how the text of an open composer and the stored draft follow each other when both change.
 * Each test signs in, links a draft to that store, and then mixes typing, dispatched drafts from
 * another tab and steps of fake time.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {AppEventEmitter} from '@/model/events';
import {getDraftForChannel} from '@/store/selectors/views';
import {startChat} from '../../../test/support/chat';
import {openDraftText} from './use_draft_text';

const chat = await startChat();
const target = {channelId: 'town'};

afterEach(() => void vi.useRealTimers());

async function openComposer() {
    const app = await chat.signIn('ada');
    // Faked only after the sign-in, so that the tests control the save timer alone.
    vi.useFakeTimers({toFake: ['setTimeout', 'clearTimeout']});
    const draft = openDraftText(app, target);
    draft.syncWithStore();
    return {
        draft,
        type: (letters: string) => draft.setValue(draft.getValue() + letters),
        getStored: () => getDraftForChannel(app.getState(), 'town').draft,
        receive: (text: string) =>
            app.dispatch({type: 'RECEIVED_LOCAL_DATA', data: {channelDrafts: {town: {draft: text}}}}),
    };
}

it('keeps the text of the tab in which the user typed last, and never mixes two', async () => {
    const {draft, type, getStored, receive} = await openComposer();
    type('H');
    // The letters come 300 ms apart and saves 500 ms apart, so the timer is running at each
    // `receive`, which therefore leaves the text alone.
    for (const [index, letter] of [...'ello'].entries()) {
        vi.advanceTimersByTime(300);
        receive('Good morning'.slice(0, index + 1));
        type(letter);
    }
    // One tick saves the last letter, and the next finds nothing new and ends the typing.
    vi.advanceTimersByTime(2000);
    expect([draft.getValue(), getStored()]).toEqual(['Hello', 'Hello']);

    receive('Good morning');
    expect(draft.getValue()).toBe('Good morning');
    type(', Ben');
    // The save at 500 ms restarts the timer, so the text received at 600 ms is taken over only at
    // 1000 ms.
    vi.advanceTimersByTime(600);
    receive('Good evening');
    vi.advanceTimersByTime(600);
    expect(draft.getValue()).toBe('Good evening');
});

it('shows changes of its own tab at once', async () => {
    const {draft, type, receive} = await openComposer();
    type('Hello');
    // Saving stops the timer, so the next change of the store shows without a wait.
    AppEventEmitter.emit('SAVE_DRAFTS');
    receive('');
    expect(draft.getValue()).toBe('');
});
