import {blankTree} from './reducers';
import type {GlobalState} from './state';

/** The tree of a new installation. Until the user's language is known, texts follow the device's. */
export const initialState: GlobalState = {
    ...blankTree,
    views: {...blankTree.views, i18n: {locale: ''}},
};
