import {hasUnsentWords} from '@/store/selectors/drafts';
import type {Thunk} from '@/store/store';
import {logout} from './logout';

/** For a user who wants to leave. What they wrote and did not send goes with them, so they may think better of it. */
export const signOut =
    (): Thunk<Promise<void>> =>
    async (dispatch, getState, {ask}) => {
        const goesOn =
            !hasUnsentWords(getState()) ||
            (await ask({
                title: 'mobile.logout.unsent_title',
                text: 'mobile.logout.unsent_text',
                accept: 'sidebar_right_menu.logout',
                decline: 'mobile.alert_dialog.alertCancel',
            }));
        if (goesOn) {
            await dispatch(logout());
        }
    };
