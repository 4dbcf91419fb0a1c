import type {AsyncAction} from '@/actions/server_call';
import type {ChannelCategoryRecord} from '@/model/channels/types';
import {withCategory} from './change_category';

/** Collapses or expands a category on this device only. */
export const setCategoryCollapsed = (categoryId: string, collapsed: boolean): AsyncAction<ChannelCategoryRecord> =>
    withCategory(
        categoryId,
        category => async dispatch => dispatch({type: 'RECEIVED_CATEGORY', data: {...category, collapsed}}),
    );
