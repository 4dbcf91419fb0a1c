/*
 * Runs the hook against a started chat that has published terms, and compares the stack of
 * screens, topmost first, as the terms open, withstand Back and return after a dismissal.
 */
import {expect, it} from 'vitest';
import {dismissAllModalsAndPopToRoot, resetToChannel} from '@/navigation/helpers';
import {Navigation} from '@/navigation/service';
import {byName} from '../../server/chat/by_name';
import {publishTerms} from '../../server/chat/rules/terms';
import {startChat} from '../../test/support/chat';
import {runHook} from '../../test/support/run_hook';
import {useServerRequirements} from './use_server_requirements';

const {chat, signIn} = await startChat();
publishTerms(chat, byName(chat).user('ada'), 'Be kind.');

it('shows the terms of service until they are accepted, also after Back or a pressed notification', async () => {
    const ada = await signIn('ada');
    resetToChannel();
    runHook(ada, useServerRequirements);
    const getScreens = () => Navigation.navigationComponentIdStack;
    await expect.poll(getScreens).toEqual(['TermsOfService', 'Channel']);
    // Their screen is not loaded here, so it can't handle Back.
    Navigation.back();
    expect(getScreens()).toEqual(['TermsOfService', 'Channel']);
    await dismissAllModalsAndPopToRoot();
    // Checked at once, because the terms return only after the hook's effect has run again.
    expect(getScreens()).toEqual(['Channel']);
    // The dismissal raises the hook's `closeCount`, and that runs the effect that opens the terms.
    await expect.poll(getScreens).toEqual(['TermsOfService', 'Channel']);
});
