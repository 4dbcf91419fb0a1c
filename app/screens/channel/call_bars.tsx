import {loadCalls} from '@/calls/load_calls';
import {useBackgroundLoad} from '@/hooks/use_load';
import {Boundary} from '@/navigation/host/boundary';
import {lazyModule, useLazyModule} from '@/navigation/lazy_module';
import {useSelector} from '@/store/react';
import {getCalls, getJoinedChannelId, isCallsFeatureEnabled} from '@/store/selectors/calls';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** Loaded when there is a call to show. */
const container = lazyModule(
    async () => (await import('@/components/calls/floating_call_container')).FloatingCallContainer,
);

/** Includes a joined call after calls were disabled on the server. */
const hasCallToShow = (state: GlobalState): boolean =>
    getJoinedChannelId(state) !== '' || (isCallsFeatureEnabled(state) && getCurrentChannelId(state) in getCalls(state));

/** The id of the current channel if the user has joined it since the calls were loaded, else empty. */
const getNewChannelId = (state: GlobalState): string => {
    const {enabled, isLoaded} = state.entities.calls;
    const channelId = getCurrentChannelId(state);
    return isLoaded && !(channelId in enabled) ? channelId : '';
};

function LazyBars() {
    const Container = useLazyModule(container);
    return Container && <Container />;
}

/**
 * The bars of the joined call, and of a call that the user can join. Also loads the calls again if the user has joined
 * a new channel.
 */
export function CallBars() {
    const hasCall = useSelector(hasCallToShow);
    const newChannelId = useSelector(getNewChannelId);
    useBackgroundLoad(newChannelId ? {key: `calls of channel ${newChannelId}`, run: loadCalls()} : undefined);
    return (
        hasCall && (
            <Boundary fallback={null}>
                <LazyBars />
            </Boundary>
        )
    );
}
