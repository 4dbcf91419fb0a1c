import {deleteShare, leaveSharePage, readSharedItems} from '@platform/shared_content';
import type {ActionResult} from '@/actions/server_call';
import type {PostRecord} from '@/model/posts/types';
import {getStore} from '@/store/store_holder';
import {type SharePayload, sendShare, type Transfer} from './send_share';

/** Posts the share. Without a payload, discards it and closes the page. */
function close(payload: null): Promise<void>;
function close(payload: SharePayload, transfer: Transfer): Promise<ActionResult<PostRecord>>;
async function close(payload: SharePayload | null, transfer?: Transfer): Promise<unknown> {
    if (payload && transfer) {
        return getStore().dispatch(sendShare(payload, transfer));
    }
    // Fails if the page may not use the storage.
    await deleteShare().catch(() => undefined);
    leaveSharePage();
    return undefined;
}

/**
 * The interface between the share page and the device. `data` reads the share. `close` posts it, or with `null`,
 * discards it and closes the page.
 */
export const HalvaneShare = {
    data: readSharedItems,
    close,
};
