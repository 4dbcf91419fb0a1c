import {createContext, useContext} from 'react';
import type {ChannelRecord} from '@/model/channels/types';
import type {TeamRecord} from '@/model/teams/types';

/** The screens that open above the form, and their parameters. */
export interface ShareRoutes {
    Teams: {title: string; currentTeamId?: string; onSelectTeam: (team: TeamRecord) => Promise<void>};
    Channels: {
        title: string;
        currentChannelId?: string;
        teamId: string;
        onSelectChannel: (channel: ChannelRecord) => void;
    };
}

interface ShareStack {
    /** Opens a picker. Returns a function that tells whether that is still open. */
    open: <N extends keyof ShareRoutes>(name: N, params: ShareRoutes[N]) => () => boolean;
    goBack: () => void;
}

export const ShareStackContext = createContext<ShareStack>({open: () => () => false, goBack: () => {}});

/** Returns the functions that open and close a picker. */
export const useShareStack = () => useContext(ShareStackContext);
