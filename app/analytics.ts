/*
 * Collects who the user is and sends usage events to a service that is loaded on demand. `init`
 * loads and identifies the client, and keeps it only at its end. Until then, and again after
 * `stop`, the track methods do nothing. They all go through `trackEvent`, which adds the user's id
 * and role from the shared fields.
 */
import {appVersion, buildNumber, isTablet, osVersion, windowSize} from '@platform/device';
import type {AnalyticsClient, Properties} from '@platform/diagnostics/analytics_client';
import type {ClientConfig} from '@/model/server';
import {isSystemAdmin} from '@/model/users/users';
import {BuildConfig} from './config';

const ANONYMOUS_ID = '0'.repeat(26);

const KNOWN_COMMANDS = new Set(
    `agenda autolink away bot-server code collapse dnd echo expand export giphy github groupmsg header help invite
    invite_people jira jitsi join kick leave logout me msg mute nc offline online open poll poll2 post-mortem purpose
    recommend remove rename search settings shortcuts shrug standup todo wrangler zoom`.split(/\s+/),
);

/**
 * Imported dynamically, so the module is loaded at `init` and not with the app.
 */
const loadRudder = async (): Promise<AnalyticsClient> => (await import('@platform/diagnostics/rudder')).rudder;

/** Sends usage events to the analytics service. Sends nothing before `init`. */
export class Analytics {
    /**
     * Set only while events may be sent, so it also serves as the on/off switch.
     */
    client?: AnalyticsClient;
    userRoles: string | null = null;
    userId = '';
    diagnosticId = '';
    context: Properties = {};

    constructor(private readonly loadClient = loadRudder) {}

    /** Connects to the service, or only resets it if the server has no `DiagnosticId`. */
    async init(config: ClientConfig): Promise<AnalyticsClient> {
        // Set before the first wait, because a `stop` during the loading empties it again, which
        // the checks below notice.
        this.diagnosticId = config.DiagnosticId ?? '';
        const client = await this.loadClient();
        if (!this.diagnosticId) {
            await client.reset();
            return client;
        }
        await client.setup(BuildConfig.RudderApiKey, {url: BuildConfig.RudderDataPlaneUrl, flushAt: 20});
        this.context = {
            app: {version: appVersion, build: buildNumber},
            device: {dimensions: windowSize(), isTablet: isTablet(), os: osVersion},
            ip: '0.0.0.0',
            server: config.Version,
        };
        await client.identify(this.diagnosticId, this.context);
        // `stop` may have been called in the meantime.
        if (this.diagnosticId) {
            this.client = client;
        }
        return client;
    }

    /** Sends nothing more until the next `init`. */
    async stop(): Promise<void> {
        // Both fields are cleared before the wait, so no event gets through while the client
        // resets.
        const {client} = this;
        this.client = undefined;
        this.diagnosticId = '';
        await client?.reset();
    }

    /**
     * Forgets the user, for whom `setUserId` and `setUserRoles` must be called again, but keeps
     * the client, so events are still sent.
     */
    async reset(): Promise<void> {
        this.userId = '';
        this.userRoles = null;
        await this.client?.reset();
    }

    setUserId(id: string) {
        this.userId = id;
    }

    setUserRoles(roles: string) {
        this.userRoles = roles;
    }

    /**
     * Without a client, the event is dropped, not queued. `properties` come last and so override
     * the defaults: with `userId` `u1` and a given `user_actual_id` of `u2`, `u2` is sent. The
     * role is reduced to one of two values, and unknown roles count as those of a plain user.
     */
    trackEvent(category: string, event: string, properties?: Properties) {
        this.client?.track(
            event,
            {
                category,
                type: event,
                user_actual_role: isSystemAdmin(this.userRoles ?? '') ? 'system_admin, system_user' : 'system_user',
                user_actual_id: this.userId,
                ...properties,
            },
            {context: this.context, anonymousId: ANONYMOUS_ID},
        );
    }

    trackAPI(event: string, properties?: Properties) {
        this.trackEvent('api', event, properties);
    }

    trackAction(event: string, properties?: Properties) {
        this.trackEvent('action', event, properties);
    }

    trackCommand(event: string, command: string, errorText?: string) {
        const properties = {command: this.sanitizeCommand(command)};
        this.trackEvent('command', event, errorText ? {...properties, error: errorText} : properties);
    }

    /**
     * Returns the name of a well-known command, and "custom_command" for others. Drops the arguments, which are
     * private.
     */
    sanitizeCommand(command: string): string {
        // Cuts off the first character and takes what precedes the first space: `/jira secret`
        // becomes `jira secret`, then `jira`. An empty command gives an empty name, which isn't in
        // the set.
        const [name = ''] = command.slice(1).split(' ', 1);
        return KNOWN_COMMANDS.has(name) ? name : 'custom_command';
    }
}

/** The analytics of the app. */
export const analytics = new Analytics();
