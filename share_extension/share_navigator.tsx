/*
 * Keeps the share form mounted and shows the open picker above it. Components below call `open`
 * and `goBack` from the stack context, which replace the list in `pickers`, while `usePresence`
 * also yields a picker that is leaving until its exit animation is done. As long as a picker is
 * open, the form is inert and the phone's Back closes the picker.
 */
import {onBack} from '@platform/back_button';
import {type ComponentType, type ReactNode, useEffect, useMemo, useRef, useState} from 'react';
import {useExitAnimation, usePresence} from '@/navigation/host/animations';
import {useActiveFocus} from '@/navigation/host/focus';
import '@/navigation/host/navigation.css';
import {ShareChannelsScreen} from './pickers/share_channels_screen';
import {ShareTeamsScreen} from './pickers/share_teams_screen';
import {SharePostScreen} from './share_post_screen';
import {type ShareRoutes, ShareStackContext} from './share_stack';

const SCREENS: {[N in keyof ShareRoutes]: ComponentType<ShareRoutes[N]>} = {
    Teams: ShareTeamsScreen,
    Channels: ShareChannelsScreen,
};

interface OpenPicker {
    /**
     * Tells one opening from another, also if the same screen is opened twice.
     */
    key: number;
    content: ReactNode;
}

interface PickerFrameProps {
    picker: OpenPicker;
    isLeaving: boolean;
    onGone: (key: number) => void;
}

function PickerFrame({picker, isLeaving, onGone}: PickerFrameProps) {
    const frame = useRef<HTMLElement>(null);
    // A leaving picker gives up the focus at once, so the form can take it while the animation
    // still runs.
    useActiveFocus(frame, !isLeaving);
    useExitAnimation(frame, isLeaving, () => onGone(picker.key));
    return (
        <main ref={frame} className="nav-screen" data-leaving={isLeaving || undefined} tabIndex={-1}>
            {picker.content}
        </main>
    );
}

/** Shows the form for the shared content and, above it, the open picker for a team or channel. */
export function ShareNavigator() {
    const [pickers, setPickers] = useState<OpenPicker[]>([]);
    const {present, remove} = usePresence(pickers);
    const isCovered = pickers.length > 0;
    const form = useRef<HTMLDivElement>(null);
    useActiveFocus(form, !isCovered);
    // The key of the open picker, or null. A ref and not state, because the functions returned by
    // `open` must see the current value, not that of an earlier render.
    const openKey = useRef<number>(null);
    // The empty dependencies keep the context value the same, so opening a picker doesn't render
    // the users of the context again.
    const stack = useMemo(
        () => ({
            open<N extends keyof ShareRoutes>(name: N, params: ShareRoutes[N]) {
                // TypeScript can't follow that the entry for `name` fits `params`, though the type
                // of `SCREENS` ensures it.
                const Screen = SCREENS[name] as ComponentType<ShareRoutes[N]>;
                const key = Date.now();
                openKey.current = key;
                setPickers([{key, content: <Screen {...params} />}]);
                // Lets the caller ask later, for example after a request, whether its picker is
                // still the open one. `goBack` makes the answer false immediately, without waiting
                // for a render.
                return () => openKey.current === key;
            },
            goBack() {
                openKey.current = null;
                setPickers([]);
            },
        }),
        [],
    );
    // The handler exists only while a picker is open, and the function that `onBack` returns
    // removes it.
    useEffect(() => (isCovered ? onBack(stack.goBack) : undefined), [isCovered, stack]);
    return (
        <ShareStackContext value={stack}>
            <div className="nav-host" data-moving>
                <div
                    ref={form}
                    className="nav-screen"
                    data-covered={isCovered || undefined}
                    inert={isCovered}
                    tabIndex={-1}
                >
                    <SharePostScreen />
                </div>
                {present.map(({item, isLeaving}) => (
                    <PickerFrame key={item.key} picker={item} isLeaving={isLeaving} onGone={remove} />
                ))}
            </div>
        </ShareStackContext>
    );
}
