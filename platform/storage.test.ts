import 'fake-indexeddb/auto';
import {expect, it, vi} from 'vitest';
import {openStorage} from './storage';

it('shuts out a tab that still holds what another one removed', async () => {
    const restarts = vi.fn();
    const [here, there] = [openStorage('shared', restarts), openStorage('shared', restarts)];
    await here.getString('root');
    await there.getString('root');
    await here.setString('root', 'secret');
    await there.setString('root', 'secret, too');
    expect(await here.getString('root')).toBe('secret, too');

    const removal = here.remove('root');
    const next = here.setString('root', 'next user');
    const late = there.setString('root', 'secret');
    await removal;
    await next;
    await expect(late).rejects.toThrow();

    expect(await here.getString('root')).toBe('next user');
    expect(restarts).toHaveBeenCalled();
});
