/*
 * Loads the shared content when the page opens, and decides on every render between the form and a
 * reason for refusal. `loadShare` runs the checks first and turns unreadable content into an
 * `error` field, so the screen gets a state to show in that case too. The limits and the team come
 * from the store, so a change there can change the decision without loading again.
 */
import {useEffect, useEffectEvent, useState} from 'react';
import {TopBar} from '@/components/kit/top_bar';
import type {FormatText} from '@/i18n/use_text';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {useSelector} from '@/store/react';
import {getFileLimits} from '@/store/selectors/drafts';
import {getCurrentTeam} from '@/store/selectors/teams';
import {isAuthorized, permissionEnabled} from './authorization';
import {HalvaneShare} from './halvane_share';
import {ShareCloseButton} from './share_buttons';
import {getErrorElement, ShareErrorView, type ShareState} from './share_errors';
import {ShareForm} from './share_form';
import {getSharedItems} from './shared_items';

async function loadShare(text: FormatText): Promise<ShareState> {
    const authorized = await isAuthorized(text);
    const hasPermission = await permissionEnabled();
    const share = {loading: false, authorized, hasPermission, files: []};
    // The content isn't read if a check has failed, since `getErrorElement` refuses such a share
    // anyway.
    if (!authorized || !hasPermission) {
        return share;
    }
    try {
        // Spread last, so that the shared files replace the empty list.
        return {...share, ...(await getSharedItems(await HalvaneShare.data(), text))};
    } catch {
        return {...share, error: text('mobile.extension.file_error')};
    }
}

/** Loads the share, and shows the form for it, or the reason why it can't be sent. */
export function SharePostScreen() {
    const text = useText();
    const [share, setShare] = useState<ShareState>({loading: true, files: []});
    const limits = useSelector(getFileLimits);
    const team = useSelector(getCurrentTeam);
    const load = useEffectEvent(() => loadShare(text).then(setShare));
    useEffect(() => void load(), []);
    // A reset withdraws the authorization but keeps the loaded content. `getErrorElement` then
    // gives the view that asks the user to sign in.
    useEffect(
        () => AppEventEmitter.on('NAVIGATION_RESET', () => setShare(before => ({...before, authorized: false}))),
        [],
    );
    // An error without a value means that nothing could be read, as after the `catch` in
    // `loadShare`. With a value, the form opens and shows the error itself.
    const isUnreadable = share.error !== undefined && share.value === undefined;
    const refusal =
        getErrorElement({share, limits, team, text}) ?? (isUnreadable && <ShareErrorView message={share.error} />);
    return refusal ? (
        <>
            <TopBar title={text('mobile.extension.title')} left={<ShareCloseButton />} />
            {refusal}
        </>
    ) : (
        <ShareForm share={share} />
    );
}
