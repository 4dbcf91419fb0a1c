/*
 * Stacks a thread, a permalink and another thread, then checks which post the store has selected
 * after each step back.
 */
import {expect, it} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {resetToChannel, showModalOverCurrentContext} from '../helpers';
import {Navigation} from '../service';
import {openThread, selectOpenThread} from './open_thread';

const {signIn} = await startChat();

it('selects the thread below again when the one that was opened from a link in it closes', async () => {
    const ada = await signIn('ada');
    resetToChannel();
    ada.dispatch(openThread('first', 'channel'));
    showModalOverCurrentContext('Permalink', {focusedPostId: 'reply', teamName: ''});
    ada.dispatch(openThread('second', 'channel'));
    const goBack = () => {
        Navigation.back();
        ada.dispatch(selectOpenThread());
        return ada.getState().entities.posts.selectedPostId;
    };
    // The first step closes the second thread, the next one the permalink, both with the first
    // thread still below. The third closes that, too.
    expect([goBack(), goBack(), goBack()]).toEqual(['first', 'first', '']);
});
