import {Boundary} from '@/navigation/host/boundary';
import {lazyModule, useLazyModule} from '@/navigation/lazy_module';
import {useSelector} from '@/store/react';
import {getCalls, getJoinedChannelId, hasCalls} from '@/store/selectors/calls';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** Loaded with the first call. */
const container = lazyModule(
    async () => (await import('@/components/calls/floating_call_container')).FloatingCallContainer,
);

const hasCallToShow = (state: GlobalState): boolean =>
    hasCalls(state) && (getJoinedChannelId(state) !== '' || getCurrentChannelId(state) in getCalls(state));

function LazyBars() {
    const Container = useLazyModule(container);
    return Container && <Container />;
}

export function CallBars() {
    const isDue = useSelector(hasCallToShow);
    return (
        isDue && (
            <Boundary>
                <LazyBars />
            </Boundary>
        )
    );
}
