/*
 * Answers which channels of a team are shared and looks up the remote organisation behind an id.
 * The list is filtered from all channels in the database for each request and then cut to a page.
 * What leaves the server is a reduced copy of each channel, not the stored record.
 */
import type {ChannelRecord} from '@/model/channels/types';
import type {SharedChannelRecord} from '../../../../app/client/shared_channels';
import {notFound} from '../../errors';
import {paginate, type Routes} from '../../http';
import {canRead} from '../../rules/channels/channel_access';
import {teamFromPath} from '../teams';

/**
 * Names each field, so that others on the record, such as type and delete_at, stay out of the
 * answer. A field added to SharedChannelRecord has to be added in both lines.
 */
const toSharedChannel = (channel: ChannelRecord): SharedChannelRecord => {
    const {id, team_id, name, display_name, header, purpose, creator_id, create_at, update_at} = channel;
    return {id, team_id, name, display_name, header, purpose, creator_id, create_at, update_at};
};

/** The channels that are shared with other organisations, and the names of these organisations. */
export const sharedChannels: Routes = (api, chat) => {
    const {db} = chat;

    api.get('/sharedchannels/remote_info/:remote_id', c => {
        const remote = db.remoteClusters.get(c.req.param('remote_id'));
        if (!remote) {
            throw notFound('remote_cluster');
        }
        return c.json(remote);
    });

    api.get('/sharedchannels/:team_id', c => {
        const {id} = teamFromPath(chat, c);
        // The cheap comparisons come first, so canRead runs just for live shared channels of this
        // team.
        const shared = [...db.channels.values()].filter(
            channel =>
                channel.team_id === id && channel.shared && !channel.delete_at && canRead(chat, c.get('user'), channel),
        );
        return c.json(paginate(c, shared).map(toSharedChannel));
    });
};
