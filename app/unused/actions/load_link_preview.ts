import {type AsyncAction, callServer} from '@/actions/server_call';
import type {LinkMetadata} from '@/model/posts/types';

/** Loads the metadata of a linked page. Unless it is empty, stores it under the URL, and not under a post. */
export const getOpenGraphMetadata =
    (url: string): AsyncAction<LinkMetadata> =>
    async dispatch => {
        const result = await dispatch(callServer(client => client.getOpenGraphMetadata(url)));
        const {data} = result;
        if (data && (data.url || data.type || data.title || data.description)) {
            dispatch({type: 'RECEIVED_OPEN_GRAPH_METADATA', data, url});
        }
        return result;
    };
