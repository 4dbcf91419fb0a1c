/*
 * Runs uploads of draft files against the test chat and checks what the draft holds afterwards.
 * Where the timing or the answer of a request matters, a small class takes the place of
 * `XMLHttpRequest`, so that the test decides when the request ends and with which status. Uploads
 * go on in the background after a dispatch, so most results are polled.
 */
import {readFile} from '@platform/file_cache';
import {expect, it, vi} from 'vitest';
import {rescueReplies} from '@/actions/drafts/save_draft';
import {getConfig} from '@/store/selectors/config';
import {getDraftForChannel} from '@/store/selectors/views';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {convertHeic} from './convert_heic';
import {handleRemoveFile, initUploadFiles} from './draft_files';
import {uploadDraftFile} from './upload_draft_file';

const {signIn} = await startChat();

// The file has neither content nor a `localPath`, so a running upload ends as unreadable. By then
// the thread's draft no longer has the file, and the failure must be stored in the channel's draft
// instead.
it.each(['running', 'interrupted'])(
    'ends the %s upload of a file whose draft has moved from a deleted thread to the channel',
    async kind => {
        const {channelId, dispatch, find, getState} = await enterChannel(await signIn('ada'), 'planning');
        const target = {channelId, rootId: find('Monday is fine.').id};
        const file = {clientId: 'plan'};
        dispatch({type: 'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT', ...target, clientIds: [file]});
        if (kind === 'running') {
            dispatch(uploadDraftFile(target, file));
        }
        // Dispatched before the upload gets past its first `await`, so the failure comes after the
        // move.
        dispatch(rescueReplies(channelId, target.rootId));
        await expect
            .poll(() => getDraftForChannel(getState(), channelId).files)
            .toMatchObject([{clientId: 'plan', loading: false}]);
    },
);

it('sends a few files at a time, and none that was removed before its turn', async () => {
    const {channelId, dispatch, getState} = await enterChannel(await signIn('ada'), 'planning');
    const running: Array<{onload: () => void; onloadend: () => void}> = [];
    // Counted apart from `running`, which is emptied as requests are answered.
    let sent = 0;
    class SlowRequest {
        upload = {};
        status = 201;
        responseText = '{"file_infos": [{"id": "f"}]}';
        onload = () => {};
        onloadend = () => {};
        open() {}
        setRequestHeader() {}
        send() {
            // Nothing is answered here, so the request keeps its slot until the test calls its
            // handlers.
            sent += 1;
            running.push(this);
        }
    }
    vi.stubGlobal('XMLHttpRequest', SlowRequest);
    const photos = Array.from({length: 5}, (_, index) => new File(['x'], `${index}.jpg`));
    dispatch(initUploadFiles({channelId}, photos));
    await expect.poll(() => running.length).toBe(3);
    const getFiles = () => getDraftForChannel(getState(), channelId).files ?? [];
    // Three of the five photos hold the slots, and the last one is taken as still waiting for its
    // turn.
    const [last] = getFiles().slice(-1);
    if (last) {
        dispatch(handleRemoveFile({channelId}, last));
    }
    await expect
        .poll(() => {
            // Each answer passes a slot on, and the request that follows is sent a little later,
            // so a later poll answers it. `splice` keeps a request from being answered twice.
            for (const request of running.splice(0, 3)) {
                request.onload();
                request.onloadend();
            }
            return getFiles().filter(({loading}) => loading);
        })
        .toEqual([]);
    // Five photos less the removed one: four were sent, and four are left in the draft.
    expect([sent, getFiles().length]).toEqual([4, 4]);
    vi.unstubAllGlobals();
});

// Signing out aborts the upload before its failure would be stored. The file therefore stays
// `loading`, which is what `resumeUploads` looks for.
it('leaves the file to the next session if this one has expired', async () => {
    const {channelId, dispatch, getState} = await enterChannel(await signIn('ada'), 'planning');
    class RefusedRequest {
        upload = {};
        status = 401;
        responseText = '{"id": "api.context.session_expired.app_error"}';
        onload = () => {};
        onloadend = () => {};
        open() {}
        setRequestHeader() {}
        send() {
            this.onload();
            this.onloadend();
        }
    }
    vi.stubGlobal('XMLHttpRequest', RefusedRequest);
    const file = {clientId: 'interview', localPath: '/interview'};
    dispatch({type: 'SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT', channelId, rootId: '', clientIds: [file]});
    await dispatch(uploadDraftFile({channelId}, file, new Blob(['x'])));
    expect(getDraftForChannel(getState(), channelId).files).toMatchObject([{loading: true}]);
    vi.unstubAllGlobals();
});

it('has a photo in the draft and on the device while it is compressed, even if it is too large before', async () => {
    const {channelId, dispatch, getState} = await enterChannel(await signIn('ada'), 'planning');
    // The photo has 14 bytes, over this limit of 10. It is accepted because `initUploadFiles`
    // lifts the limit when it is given a `compress` function.
    dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: {...getConfig(getState()), MaxFileSize: '10'}});
    let finish = (_small: File) => {};
    const compressed = new Promise<File>(resolve => {
        finish = resolve;
    });
    dispatch(initUploadFiles({channelId}, [new File(['much too large'], 'a.jpg')], () => compressed));
    // No polling is needed: the file is in the draft before the dispatch returns.
    const [photo] = getDraftForChannel(getState(), channelId).files ?? [];
    expect(photo).toMatchObject({name: 'a.jpg', loading: true});
    const getStored = async () => (await readFile(photo?.localPath ?? ''))?.text();
    await expect.poll(getStored).toBe('much too large');
    finish(new File(['small'], 'a.jpg'));
    // The compressed photo replaces the first copy under the same path.
    await expect.poll(getStored).toBe('small');
});

it('uploads a photo as JPEG only if it is one, whatever its name', async () => {
    // The bytes ff d8 mark a JPEG, so the content is kept and just the name and type change.
    expect(
        await convertHeic({name: 'a.HEIC', type: 'image/heic', content: new Blob([Buffer.from('ffd8ff', 'hex')])}),
    ).toMatchObject({name: 'a.jpg', type: 'image/jpeg'});
    // These bytes are no JPEG, and the conversion yields nothing here, so the file comes back as
    // it was.
    const unknown = {name: 'b.HEIC', type: 'image/heic', content: new Blob(['ftypheic'])};
    expect(await convertHeic(unknown)).toEqual(unknown);
});
