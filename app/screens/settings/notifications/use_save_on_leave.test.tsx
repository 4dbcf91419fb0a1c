/*
 * Checks when `useSaveOnLeave` saves, by mounting a screen that draws nothing and recording the
 * order of its events. Signing out before the unmount must leave out the save.
 */
import {useEffect} from 'react';
import {createRoot} from 'react-dom/client';
import {expect, it} from 'vitest';
import {clearStore} from '@/actions/session/remove_user_data';
import {StoreProvider} from '@/store/react';
import {startChat} from '../../../../test/support/chat';
import {useSaveOnLeave} from './use_save_on_leave';

const chat = await startChat();

/**
 * "saved" is reported from the callback that the hook calls right after it dispatches the
 * settings, so it stands for the save itself.
 */
function Screen({report}: {report: (event: string) => void}) {
    useSaveOnLeave(
        () => ({push: 'none'}),
        () => report('saved'),
    );
    // Marks the mount and the unmount, so that the expected lists also fix the save before
    // "closed".
    useEffect(() => {
        report('opened');
        return () => report('closed');
    }, [report]);
    return null;
}

it.each([
    ['when the screen closes', false, ['opened', 'saved', 'closed']],
    ['nothing after the user was signed out', true, ['opened', 'closed']],
])('saves %s', async (_when, isSignedOut, expected) => {
    const app = await chat.signIn('ada');
    const events: string[] = [];
    const report = (event: string) => events.push(event);
    // Nothing is drawn, so the container needs none of an element's methods.
    const root = createRoot({nodeType: 1, childNodes: []} as unknown as HTMLElement);
    root.render(
        <StoreProvider store={app}>
            <Screen report={report} />
        </StoreProvider>,
    );
    // The screen must have appeared before it is unmounted, because effects run some time after
    // `render` returns.
    await expect.poll(() => events).toEqual(['opened']);
    if (isSignedOut) {
        // Clearing the store changes the current user id, which the hook compares with the id from
        // its first render.
        app.dispatch(clearStore());
    }
    root.unmount();
    await expect.poll(() => events).toEqual(expected);
});
