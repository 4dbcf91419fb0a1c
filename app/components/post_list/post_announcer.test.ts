import {type ReactElement, useState} from 'react';
import {expect, it} from 'vitest';
import {useLoad} from '@/hooks/use_load';
import {startChat} from '../../../test/support/chat';
import {runHook} from '../../../test/support/run_hook';
import {PostAnnouncer} from './post_announcer';

const {signIn} = await startChat();

const load = {key: 'list', run: async () => ({data: true})};

it('announces the posts that arrive in a loaded list, also the first one', async () => {
    const getList = runHook(await signIn('ada'), () => {
        const [items, setItems] = useState<string[]>([]);
        const log = PostAnnouncer({items, load}) as ReactElement<{children: Array<ReactElement<{postId: string}>>}>;
        return {setItems, status: useLoad(load).status, announced: log.props.children.map(({props}) => props.postId)};
    });
    await expect.poll(() => getList()?.status).toBe('ready');
    getList().setItems(['first']);
    await expect.poll(() => getList().announced).toEqual(['first']);
    getList().setItems(['third', 'second', 'first']);
    await expect.poll(() => getList().announced).toEqual(['second', 'third']);
});
