import {useState} from 'react';

/** Tracks a refresh that the user started, for example by pulling a list down. `load` must not reject. */
export function useRefresh(load: () => Promise<unknown>) {
    const [refreshing, setRefreshing] = useState(false);
    const onRefresh = async () => {
        setRefreshing(true);
        await load();
        setRefreshing(false);
    };
    return {refreshing, onRefresh};
}
