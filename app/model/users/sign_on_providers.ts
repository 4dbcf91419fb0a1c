import type {ClientConfig} from '@/model/server';
import type {ViewTypes} from '@/model/views';
import {isMinimumServerVersion} from '@/utils/version';

export type SsoType = keyof Pick<typeof ViewTypes, 'GITLAB' | 'GOOGLE' | 'OFFICE365' | 'OPENID' | 'SAML'>;

interface Provider {
    /** The server setting that enables it. */
    setting: string;
    /** Paths of the server's page that starts the sign-on and of the one that ends it. */
    entryPath: string;
    completionPath: string;
}

const oauth = (name: string, setting: string): Provider => ({
    setting,
    entryPath: `/oauth/${name}/mobile_login`,
    completionPath: `/signup/${name}/complete`,
});

/** The services for single sign-on. */
export const providers: Record<SsoType, Provider> = {
    GITLAB: oauth('gitlab', 'EnableSignUpWithGitLab'),
    GOOGLE: oauth('google', 'EnableSignUpWithGoogle'),
    OFFICE365: oauth('office365', 'EnableSignUpWithOffice365'),
    OPENID: oauth('openid', 'EnableSignUpWithOpenId'),
    SAML: {setting: 'EnableSaml', entryPath: '/login/sso/saml?action=mobile', completionPath: '/login/sso/saml'},
};

/** Older servers offer OpenID to browsers only. */
const isUsable = (type: SsoType, {Version}: ClientConfig) =>
    type !== 'OPENID' || isMinimumServerVersion(Version, 5, 33);

/** Whether the server has enabled the service and offers it to this app. */
export const isProviderOffered = (type: SsoType, config: ClientConfig): boolean =>
    config[providers[type].setting] === 'true' && isUsable(type, config);

export const offersSingleSignOn = (config: ClientConfig): boolean =>
    (Object.keys(providers) as SsoType[]).some(type => isProviderOffered(type, config));
