import {General} from '@/model/general';
import type {ClientConfig} from '@/model/server';
import {createSelector} from '@/store/selectors/create_selector';
import type {GlobalState} from '@/store/state';

export const getConfig = (state: GlobalState): ClientConfig => state.entities.general.config;

/** The URL of the server that the user is signed in to, or empty. */
export const getCurrentUrl = (state: GlobalState): string => state.entities.general.credentials.url ?? '';

export const getFeatureFlagValue = (state: GlobalState, flag: string): string | undefined =>
    getConfig(state)[`FeatureFlag${flag}`];

export const getServerVersion = (state: GlobalState): string => state.entities.general.serverVersion;

/** The time zones that the server knows. Empty until the time zone settings have loaded them. */
export const getSupportedTimezones = (state: GlobalState): string[] => state.entities.general.timezones;

export const canUploadFilesOnMobile = (state: GlobalState): boolean => {
    const {EnableFileAttachments, EnableMobileFileUpload} = getConfig(state);
    return EnableFileAttachments !== 'false' && EnableMobileFileUpload !== 'false';
};

export const canDownloadFilesOnMobile = (state: GlobalState): boolean =>
    getConfig(state).EnableMobileFileDownload !== 'false';

/** Schemes whose addresses become links in messages without further markup. */
export const getAutolinkedUrlSchemes = createSelector(
    [(state: GlobalState) => getConfig(state).CustomUrlSchemes],
    (custom): readonly string[] =>
        custom
            ? [...General.DEFAULT_AUTOLINKED_URL_SCHEMES, ...custom.split(',')]
            : General.DEFAULT_AUTOLINKED_URL_SCHEMES,
);

const DEFAULT_MIN_HASHTAG_LENGTH = 3;

/** The URL schemes that messages turn into links, and the minimum length of hashtags. */
export const getMarkdownRules = createSelector(
    [getAutolinkedUrlSchemes, (state: GlobalState) => getConfig(state).MinimumHashtagLength],
    (autolinkedUrlSchemes, length) => ({
        autolinkedUrlSchemes,
        minimumHashtagLength: Number(length || DEFAULT_MIN_HASHTAG_LENGTH),
    }),
);
