/*
 * Tests the prompt through its click handler and through the selector that decides whether a row
 * shows it. The first test runs the component as a hook, finds the button in the returned elements
 * and counts the member requests after each tap. The second test only asks the selector. Both use
 * the one chat that is started at the top of the module.
 */
import type {ReactElement} from 'react';
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {runHook} from '../../../test/support/run_hook';
import {watchTraffic} from '../../../test/support/traffic';
import {AddChannelMemberPrompt} from './add_channel_member_prompt';
import {getPostRow} from './get_post_row';

const {chat, controls, signIn} = await startChat();

const ADD_MEMBER = 'POST /channels/:id/members';

type Element = ReactElement<{onClick: () => void; children?: unknown}>;

/**
 * Searches depth first and returns the first button. It follows only the children that are passed
 * in the tree, so it can't see what a nested component would render.
 */
function findButton(node: unknown): Element | undefined {
    if (Array.isArray(node)) {
        return node.map(findButton).find(Boolean);
    }
    // Text, null and false have no props, so the search ends there.
    const element = node as Element | undefined;
    return element?.type === 'button' ? element : element?.props && findButton(element.props.children);
}

it('adds each person once if the user taps again during the requests and after a failed one', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    // The request for x is expected to fail, which leaves one person to retry.
    const add_channel_member = {post_id: 'p', user_ids: [byName(chat).user('cleo').id, 'x'], usernames: ['cleo', 'x']};
    const post = {id: 'prompt', channel_id: ada.channelId, root_id: 'p', props: {add_channel_member}};
    const getPrompt = runHook(ada, () => AddChannelMemberPrompt({post: post as unknown as PostRecord}));
    const {settle, take} = watchTraffic(ada);
    let added = 0;
    const countAdded = () => {
        added += take().requests.filter(request => request === ADD_MEMBER).length;
        return added;
    };
    const tap = () => findButton(getPrompt())?.props.onClick();
    const getNotices = () =>
        ada
            .getState()
            .entities.posts.posts.values()
            .flatMap(({props}) => props?.addedUsername ?? []);

    // The hold must come before the first tap, so that the second tap falls while both requests
    // are still open.
    controls.hold(ADD_MEMBER);
    await expect.poll(() => findButton(getPrompt())).toBeDefined();
    tap();
    await expect.poll(countAdded).toBe(2);
    tap();
    controls.release(ADD_MEMBER);
    await settle();
    expect(countAdded()).toBe(2);
    tap();
    await settle();
    // Two requests from the first tap and one retry for x make 3. Cleo is not requested again.
    expect(countAdded()).toBe(3);
    expect(getNotices()).toEqual(['cleo']);
});

it('is also shown in a thread of another channel than the open one', async () => {
    // Everybody is in Town Square, which has no such prompts.
    const ada = await enterChannel(await signIn('ada'), 'town-square');
    const {id: channel_id} = byName(chat).channel('planning');
    // An empty object will do, because the selector only checks that the prop is truthy.
    const post = {type: 'system_ephemeral', channel_id, props: {add_channel_member: {}}} as unknown as PostRecord;
    expect(getPostRow(ada.getState(), post, {}).offersToAddMembers).toBe(true);
});
