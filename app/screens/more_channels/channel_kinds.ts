/*
 * Describes each kind of browsable channels in one table: its labels, when it is offered, where
 * its stored channels are read and how more are fetched. Code that uses the table needs no case
 * for a single kind.
 */
import {getArchivedChannels, getChannels, getSharedChannels} from '@/actions/channels/browse_channels';
import type {AsyncAction} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import type {ChannelRecord} from '@/model/channels/types';
import {
    canViewArchivedChannels,
    joinablePublicChannels,
    joinableSharedChannels,
    teamArchivedChannels,
} from '@/store/selectors/channels/channel_browsing';
import {getConfig} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';

interface ChannelKind {
    /** The label in the menu of kinds, and the one on the button that opens the menu. */
    name: MessageId;
    shown: MessageId;
    isOffered: (state: GlobalState) => boolean;
    /**
     * Reads what the store already has, while `fetch` asks for one page of a team's channels.
     */
    getStored: (state: GlobalState) => ChannelRecord[];
    fetch: (teamId: string, page: number) => AsyncAction<ChannelRecord[]>;
}

/** The kinds of channels that can be browsed, in the order of the menu. */
export const CHANNEL_KINDS = {
    public: {
        name: 'more_channels.publicChannels',
        shown: 'more_channels.showPublicChannels',
        // Public channels are offered in any state, so the list of offered kinds is never empty.
        isOffered: () => true,
        getStored: joinablePublicChannels,
        fetch: getChannels,
    },
    shared: {
        name: 'more_channels.sharedChannels',
        shown: 'more_channels.showSharedChannels',
        // The setting is a string, so it is compared with 'true'. A plain truth test would accept
        // 'false' as well.
        isOffered: state => getConfig(state).ExperimentalSharedChannels === 'true',
        getStored: joinableSharedChannels,
        fetch: getSharedChannels,
    },
    archived: {
        name: 'more_channels.archivedChannels',
        shown: 'more_channels.showArchivedChannels',
        isOffered: canViewArchivedChannels,
        getStored: teamArchivedChannels,
        fetch: getArchivedChannels,
    },
} satisfies Record<string, ChannelKind>;

export type ChannelKindName = keyof typeof CHANNEL_KINDS;

/**
 * `Object.keys` keeps the order in which the table is written, which makes it the order of the
 * menu. Its type is only `string[]`, hence the cast.
 */
export const channelKindNames = Object.keys(CHANNEL_KINDS) as ChannelKindName[];
