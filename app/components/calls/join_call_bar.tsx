/*
 * Picks the call to offer from the store and renders a button that joins it. The selector leaves
 * out the call that the user is already in, so the bar goes away by itself once the store has the
 * joined channel. A press goes through `useBusy`, whose state the button shows.
 */
import {leaveAndJoinWithAlert} from '@/calls/switch_call';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Button} from '@/components/kit/buttons/button';
import {IntlText} from '@/components/text/intl_text';
import {RelativeTimeText} from '@/components/text/relative_time_text';
import {Avatars} from '@/components/users/avatars';
import {useBusy} from '@/hooks/use_busy';
import {useText} from '@/i18n/use_text';
import {useDispatch, useSelector} from '@/store/react';
import {getCalls, getJoinedChannelId} from '@/store/selectors/calls';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import styles from './call_bars.module.css';
import {useVisibleBar} from './use_visible_bar';

/**
 * With channel A open and B joined, this gives the call in A, or undefined if A has none. With A
 * joined as well, it is undefined. It returns the entry itself and no copy, as `useSelector` has
 * no comparison function here.
 */
const getOfferedCall = (state: GlobalState) => {
    const channelId = getCurrentChannelId(state);
    return channelId === getJoinedChannelId(state) ? undefined : getCalls(state)[channelId];
};

/**
 * Offers to join the call of the current channel, and asks before the user leaves another call for it. Hidden if there
 * is no call, or if the user has joined it.
 */
export function JoinCallBar() {
    const text = useText();
    const dispatch = useDispatch();
    const call = useSelector(getOfferedCall);
    const {isBusy, run} = useBusy();
    // Stays above the early return, so that a bar without a call is reported as hidden too.
    useVisibleBar('JOIN_CALL_BAR_VISIBLE', call !== undefined);
    if (!call) {
        return null;
    }
    const join = () => run(() => dispatch(leaveAndJoinWithAlert(call.channelId)));
    return (
        <div className={concatStyles('banner banner-good', styles.offered)} data-testid="join_call_bar">
            <Button className={styles.join} busy={isBusy} onPress={join}>
                <OrvicIcon name="phone-in-talk" className="icon-small" />
                <IntlText id="mobile.calls.join" />
                <RelativeTimeText className="line" value={call.startTime} updateIntervalInSeconds={1} />
            </Button>
            <Avatars
                userIds={Object.keys(call.participants)}
                breakAt={1}
                listTitle={text('mobile.calls.participants')}
            />
        </div>
    );
}
