/*
 * Runs the speaker hook against a signed-in app and drives it with voice events, as the server
 * would send them. The list of talking ids goes from [gil] to [gil, ben], then [ben, gil], then
 * [ben], and its last entry is the expected speaker.
 */
import {expect, it} from 'vitest';
import {AppEventEmitter} from '@/model/events';
import {startChat} from '../../../test/support/chat';
import {runHook} from '../../../test/support/run_hook';
import {useSpeaker} from './use_speaker';

const {signIn} = await startChat();

it('returns to a participant who is still talking when a later one stops', async () => {
    const app = await signIn('ada');
    const channelId = 'planning';
    app.dispatch({
        type: 'RECEIVED_CALL_STARTED',
        data: {
            channelId,
            startTime: 1,
            threadId: '',
            participants: {ben: {id: 'ben', muted: false}, gil: {id: 'gil', muted: false}},
        },
    });
    const getSpeaker = runHook(app, () => useSpeaker(channelId, 'gil'));
    expect(getSpeaker()).toBe('gil');
    const report = (userId: string, state: 'on' | 'off') =>
        AppEventEmitter.emit(`custom_com.halvane.calls_user_voice_${state}`, {channelId, userId});
    // Emits again on each poll, because the hook may not listen yet. Repeats do no harm: the hook
    // moves an id to the end instead of adding it twice.
    await expect.poll(() => report('ben', 'on') ?? getSpeaker()).toBe('ben');
    report('gil', 'on');
    await expect.poll(getSpeaker).toBe('gil');
    report('gil', 'off');
    await expect.poll(getSpeaker).toBe('ben');
});
