/*
 * Checks, with a test chat server, that a failed save keeps or drops the pending picture according
 * to the status of the error.
 */
import {setImmediate as nextRender} from 'node:timers/promises';
import {expect, it} from 'vitest';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {runHook} from '../../../test/support/run_hook';
import {usePictureChange} from './use_picture_change';

const {chat, controls, signIn} = await startChat();

it('keeps a new picture when the server is down, and drops it when the server rejects it', async () => {
    const getPicture = runHook(await signIn('ada'), usePictureChange);
    await nextRender();
    getPicture().handleUploadProfileImage(new File(['lake'], 'lake.png', {type: 'image/png'}));
    // The order matters: the picture kept after the 503 is the one that the 400 then rejects. The
    // other way round, the second save would find no change and return no error.
    for (const [status, isKept] of [
        [503, true],
        [400, false],
    ] as const) {
        await nextRender();
        controls.fail('POST /users/:id/image', status);
        expect(await getPicture().save(byName(chat).user('ada').id)).toMatchObject({error: {status_code: status}});
        await nextRender();
        expect(getPicture().hasChanged).toBe(isKept);
    }
});
