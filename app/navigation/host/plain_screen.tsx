import {EmptyState} from '@/components/kit/states/notices';
import {IntlText} from '@/components/text/intl_text';
import {useTopBarButtons} from '@/navigation/screen_context';
import {Navigation} from '@/navigation/service';

/** Shown for a screen without a component in `screenModules`. Every button in the top bar closes it. */
export function PlainScreen() {
    useTopBarButtons(() => Navigation.back());
    return <EmptyState title={<IntlText id="mobile.navigation.nothing_here" />} />;
}
