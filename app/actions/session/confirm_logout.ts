import {findUnfinishedShares} from '@platform/shared_content';
import {getCurrentUserId} from '@/store/selectors/current';
import {hasUnsentMessages} from '@/store/selectors/drafts';
import type {Thunk} from '@/store/store';
import {logout} from './logout';

/** Whether there is something that the user has written or shared, and that signing out deletes. */
const hasUnsent = (): Thunk<Promise<boolean>> => async (_dispatch, getState) =>
    hasUnsentMessages(getState()) ||
    findUnfinishedShares(getCurrentUserId(getState())).then(
        ids => ids.length > 0,
        // Without access to the storage, there are no shares.
        () => false,
    );

/** Signs out on the user's request. Asks first if there are drafts, unsent messages or shares, which get lost. */
export const confirmLogout =
    (): Thunk<Promise<void>> =>
    async (dispatch, _getState, {ask, events}) => {
        // The text box saves its text only twice a second.
        events.emit('SAVE_DRAFTS');
        const isConfirmed =
            !(await dispatch(hasUnsent())) ||
            (await ask({
                title: 'mobile.logout.unsent_title',
                text: 'mobile.logout.unsent_text',
                accept: 'sidebar_right_menu.logout',
                decline: 'mobile.alert_dialog.alertCancel',
                isDestructive: true,
            }));
        if (isConfirmed) {
            await dispatch(logout());
        }
    };
