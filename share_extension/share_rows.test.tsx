/*
 * Tests that the team row ignores answers that come too late. The helper renders the button
 * without a real DOM, presses it, and returns the parameters that it gave to `open`, so the test
 * can act as the picker. The names of the selected teams collect in an array, which shows what got
 * through.
 */
import '../test/support/local_storage';
import {createRoot} from 'react-dom/client';
import {expect, it, onTestFinished, vi} from 'vitest';
import type {TeamRecord} from '@/model/teams/types';
import {StoreProvider} from '@/store/react';
import {getTeamByName} from '@/store/selectors/teams';
import {startChat} from '../test/support/chat';
import type {TestApp} from '../test/support/test_app';
import {ShareTeamButton} from './share_rows';
import {type ShareRoutes, ShareStackContext} from './share_stack';

const {signIn} = await startChat();

/**
 * Calls the component as a function to reach the `onPress` of the row that it returns. This
 * happens while rendering, because the button's hooks work only there.
 */
function PressedButton({onSelect}: {onSelect: (team: TeamRecord) => void}) {
    ShareTeamButton({onSelect}).props.onPress();
    return null;
}

/** Presses the button, and returns the picker's parameters and the functions with which the picker is closed. */
function openTeamPicker(app: TestApp, onSelect: (team: TeamRecord) => void) {
    // Follows the real stack: `open` returns a function that tells whether the picker is still
    // open, and `goBack` makes it false.
    let isOpen = true;
    const goBack = () => {
        isOpen = false;
    };
    const open = vi.fn((_name: string, _params: object) => () => isOpen);
    const root = createRoot({nodeType: 1, childNodes: []} as unknown as HTMLElement);
    root.render(
        <StoreProvider store={app}>
            <ShareStackContext value={{open, goBack}}>
                <PressedButton onSelect={onSelect} />
            </ShareStackContext>
        </StoreProvider>,
    );
    onTestFinished(() => root.unmount());
    const params = open.mock.calls[0]?.[1] as ShareRoutes['Teams'];
    return {...params, goBack};
}

it('selects only the last chosen team, and none after going back', async () => {
    const ada = await signIn('ada');
    const getTeam = (name: string) => getTeamByName(ada.getState(), name) as TeamRecord;
    const selected: string[] = [];
    const openPicker = () => openTeamPicker(ada, ({name}) => selected.push(name));

    const picker = openPicker();
    // `map` makes both choices before either load can finish, so `beta` is already the latest when
    // the answer for `alpha` arrives.
    await Promise.all(['alpha', 'beta'].map(name => picker.onSelectTeam(getTeam(name))));
    expect(selected).toEqual(['beta']);

    const cancelled = openPicker();
    const loading = cancelled.onSelectTeam(getTeam('alpha'));
    // Goes back while the channels are loading, so the finished load must add nothing and the list
    // stays at `beta`.
    cancelled.goBack();
    await loading;
    expect(selected).toEqual(['beta']);
});
