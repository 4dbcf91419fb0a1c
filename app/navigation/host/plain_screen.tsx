import {EmptyState} from '@/components/kit/states/notices';
import {IntlText} from '@/components/text/intl_text';
import {useTopBarButtons} from '@/navigation/screen_context';
import {Navigation} from '@/navigation/service';

/** Stands for a screen that is still to come. Any button in its bar leads out of it. */
export function PlainScreen() {
    useTopBarButtons(() => Navigation.back());
    return <EmptyState title={<IntlText id="mobile.navigation.nothing_here" />} />;
}
