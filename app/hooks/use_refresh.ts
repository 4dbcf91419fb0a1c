import {useState} from 'react';

/** Tells whether a load is running that the user has asked for, for example by pulling a list. */
export function useRefresh(load: () => Promise<unknown>) {
    const [refreshing, setRefreshing] = useState(false);
    const onRefresh = async () => {
        setRefreshing(true);
        await load();
        setRefreshing(false);
    };
    return {refreshing, onRefresh};
}
