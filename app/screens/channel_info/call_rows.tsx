/*
 * Builds the group of call rows for a channel from the store, without a local copy of the call
 * state, so labels and visibility follow the store. Starting or joining is handed to
 * `leaveAndJoinWithAlert` together with `close`, while switching calls on or off stays on the
 * screen and reports only a failure.
 */
import {useState} from 'react';
import {tell} from '@/alerts/alerts';
import {disableChannelCalls, enableChannelCalls} from '@/calls/channel_calls';
import {leaveAndJoinWithAlert} from '@/calls/switch_call';
import {Row} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import {isConversation} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {isAdmin, rolesIncludePermission} from '@/model/users/users';
import {useDispatch, useSelector} from '@/store/react';
import {getCalls, getJoinedChannelId, isCallsEnabled, isCallsFeatureEnabled} from '@/store/selectors/calls';
import {getCurrentUserRoles} from '@/store/selectors/users/users';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

interface Props {
    channel: ChannelRecord;
    /** Called before the user joins a call. */
    close: () => void;
}

const START_CALL_TEST_ID = 'channel_info.start_call.action';

function StartCall({channel, close}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    // Tests for the key alone: an entry under the channel's id means that there is a call to join.
    const hasCall = useSelector(state => channel.id in getCalls(state));
    return (
        <Row
            icon="phone-in-talk"
            title={text(hasCall ? 'mobile.calls.join_ongoing' : 'mobile.calls.start')}
            onPress={() => dispatch(leaveAndJoinWithAlert(channel.id, close))}
            testID={START_CALL_TEST_ID}
        />
    );
}

function EnableDisableCalls({channel, isEnabled}: {channel: ChannelRecord; isEnabled: boolean}) {
    const text = useText();
    const dispatch = useDispatch();
    // The initializer runs once, so all renders share one guarded function; a new one per render
    // could not know of the previous tap. It also keeps the values of the first render, which is
    // why the wanted state is an argument: a captured `isEnabled` would be outdated after the
    // first switch.
    const [setEnabled] = useState(() =>
        preventDoubleTap(async (enable: boolean) => {
            const {error} = await dispatch((enable ? enableChannelCalls : disableChannelCalls)(channel.id));
            if (error) {
                tell({text: 'mobile.failed_network_action.title', error});
            }
        }),
    );
    return (
        <Row
            icon="phone-outline"
            title={text(isEnabled ? 'mobile.calls.disable' : 'mobile.calls.enable')}
            onPress={() => setEnabled(!isEnabled)}
            testID={START_CALL_TEST_ID}
        />
    );
}

/**
 * Rows to start or join a call in the current channel and, for users who may do that, to enable or disable calls there.
 * Hidden if the server has no calls.
 */
export function CallRows({channel, close}: Props) {
    const isEnabled = useSelector(isCallsEnabled);
    // Only a call in this very channel hides the start row. During a call elsewhere it stays, and
    // leads to the switch.
    const isInCall = useSelector(getJoinedChannelId) === channel.id;
    const roles = useSelector(getCurrentUserRoles);
    // Anyone may switch calls in a conversation; elsewhere it takes an admin or channel admin
    // role. `isEnabled` plays no part here, since the row must remain to enable calls again.
    const canSwitch =
        isConversation(channel) || isAdmin(roles) || rolesIncludePermission(roles, General.CHANNEL_ADMIN_ROLE);
    return (
        useSelector(isCallsFeatureEnabled) && (
            <div className="group">
                {isEnabled && !isInCall && <StartCall channel={channel} close={close} />}
                {canSwitch && <EnableDisableCalls channel={channel} isEnabled={isEnabled} />}
            </div>
        )
    );
}
