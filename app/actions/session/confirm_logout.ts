import {hasUnsentMessages} from '@/store/selectors/drafts';
import type {Thunk} from '@/store/store';
import {logout} from './logout';

/** Signs out on the user's request. Asks first if there are drafts or unsent messages, which get lost. */
export const confirmLogout =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {ask}) => {
        const isConfirmed =
            !hasUnsentMessages(getState()) ||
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
