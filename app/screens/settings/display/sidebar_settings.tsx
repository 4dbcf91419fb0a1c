/*
 * Binds one switch to the sidebar preference, with no state of its own: a press dispatches the
 * save, and the switch moves when `usePermanentSidebar` returns the new value. That hook is called
 * inside the JSX, which works because no condition surrounds it.
 */
import {savePermanentSidebar} from '@/actions/server/device';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {usePermanentSidebar} from '@/hooks/device_layout';
import {useText} from '@/i18n/use_text';
import {useDispatch} from '@/store/react';

/** Sets whether the channel sidebar of this tablet stays beside the channel, or is a drawer. */
export function SidebarSettings() {
    const text = useText();
    const dispatch = useDispatch();
    return (
        <main className="page" data-testid="sidebar_settings.screen">
            <div className="group">
                <SwitchRow
                    title={text('mobile.sidebar_settings.permanent')}
                    description={text('mobile.sidebar_settings.permanent_description')}
                    checked={usePermanentSidebar()}
                    onChange={isOn => dispatch(savePermanentSidebar(isOn))}
                />
            </div>
        </main>
    );
}
