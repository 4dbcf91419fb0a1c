/*
 * Filters the zones as the user types and hands the pressed one to the caller through `onBack`.
 * The search text drives a memoised filter, its result feeds the list, and each row compares its
 * own zone with `selectedTimezone` to show the check mark. Nothing is saved here: the caller
 * decides what a selection does.
 */
import {useMemo, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {CustomList} from '@/components/list/custom_list';
import {ListSearch} from '@/components/list/list_search';
import {NoSearchResults} from '@/components/list/no_search_results';
import {getTimezoneRegion} from '@/model/users/timezone';
import {popTopScreen} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getSupportedTimezones} from '@/store/selectors/config';

interface TimezoneRowProps {
    timezone: string;
    selectedTimezone: string;
    onPress: (timezone: string) => void;
}

const TimezoneRow = ({timezone, selectedTimezone, onPress}: TimezoneRowProps) => (
    <Row
        title={timezone}
        trailing={timezone === selectedTimezone && <OrvicIcon name="check" />}
        onPress={() => onPress(timezone)}
    />
);

/** A searchable list of the server's time zones, which opens at the current one. A press selects one and goes back. */
export function SelectTimezone({selectedTimezone, onBack}: ScreenProps['SelectTimezone']) {
    const componentId = useComponentId();
    const zones = useSelector(getSupportedTimezones);
    const [term, setTerm] = useState('');
    // Matches the region name or the full zone name, ignoring case and outer spaces, so " PARIS "
    // finds Europe/Paris. An empty term is part of every name. The list therefore starts with all
    // zones in their original order, and the index of the selected zone in `zones` fits it.
    const found = useMemo(() => {
        const wanted = term.trim().toLowerCase();
        return zones.filter(zone => [getTimezoneRegion(zone), zone].some(name => name.toLowerCase().includes(wanted)));
    }, [zones, term]);
    // The caller receives the zone first, and then the screen with this component's id is closed.
    const select = (timezone: string) => {
        onBack(timezone);
        popTopScreen(componentId);
    };
    return (
        <>
            <ListSearch value={term} onChange={setTerm} testID="settings.select_timezone.search_bar" />
            <CustomList<string>
                data={found}
                searchTerm={term}
                canRefresh={false}
                initialIndex={zones.indexOf(selectedTimezone)}
                shouldRenderSeparator={false}
                noResults={<NoSearchResults />}
                testID="settings.select_timezone.screen"
                renderItem={({id}) => (
                    <TimezoneRow timezone={id} selectedTimezone={selectedTimezone} onPress={select} />
                )}
            />
        </>
    );
}
