import {openURL} from '@platform/open_url';
import type {Thunk} from '@/store/store';
import {badDeepLink} from './link_alerts';

/**
 * Opens a link outside the app that came with an answer, or that replaces a failed request. If the browser blocks that,
 * because the user's tap was too long ago, the user can tap again.
 */
export const openAfterRequest =
    (url: string): Thunk<Promise<void>> =>
    async (dispatch, _getState, {ask}) => {
        try {
            const isOpen = await openURL(url, {afterRequest: true});
            const opensNow =
                !isOpen &&
                (await ask({
                    title: 'mobile.server_link.error.title',
                    text: 'mobile.oauth.failed_to_open_link',
                    accept: 'mobile.oauth.try_again',
                    decline: 'mobile.post.cancel',
                }));
            if (opensNow) {
                await openURL(url);
            }
        } catch {
            dispatch(badDeepLink());
        }
    };
