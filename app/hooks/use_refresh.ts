import {useState} from 'react';

/** Returns the props of a list that the user can pull to refresh. `onRefresh` runs `load`, which must not reject. */
export function useRefresh(load: () => Promise<unknown>) {
    const [refreshing, setRefreshing] = useState(false);
    const onRefresh = async () => {
        setRefreshing(true);
        await load();
        setRefreshing(false);
    };
    return {refreshing, onRefresh};
}
