/*
 * Checks that a file in a draft does not stay marked as loading when its thread is deleted and the
 * draft moves to the channel. Each case puts a file into the thread's draft, moves that draft and
 * then watches the channel's draft.
 */
import {expect, it} from 'vitest';
import {getDraftForChannel} from '@/store/selectors/views';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {rescueReplies} from './save_draft';
import {uploadFile} from './upload_draft_file';

const {signIn} = await startChat();

it.each(['running', 'interrupted'])(
    'ends the %s upload of a file whose draft has moved from a deleted thread to the channel',
    async kind => {
        const {channelId, dispatch, find, getState} = await enterChannel(await signIn('ada'), 'planning');
        const target = {channelId, rootId: find('Monday is fine.').id};
        const file = {clientId: 'plan'};
        dispatch({type: 'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT', ...target, clientIds: [file]});
        // Without this call the draft names a file that no transfer is working on, which is the
        // interrupted case.
        if (kind === 'running') {
            dispatch(uploadFile(target, file));
        }
        dispatch(rescueReplies(channelId, target.rootId));
        await expect
            .poll(() => getDraftForChannel(getState(), channelId).files)
            .toMatchObject([{clientId: 'plan', loading: false}]);
    },
);
