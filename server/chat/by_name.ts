import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from './chat';
import type {TeamRow, UserRow} from './db';

function assertFound<T>(record: T | undefined, name: string): T {
    if (!record) {
        throw new Error(`There is no ${name}.`);
    }
    return record;
}

/**
 * Returns functions that find users, teams and channels by their names, for tests. They throw when there is none. If several
 * teams have a channel with the name, such as "town-square", the oldest is found.
 */
export const byName = ({db}: Chat) => ({
    user: (name: string): UserRow =>
        assertFound(
            [...db.users.values()].find(user => user.username === name),
            name,
        ),
    team: (name: string): TeamRow =>
        assertFound(
            [...db.teams.values()].find(team => team.name === name),
            name,
        ),
    channel: (name: string): ChannelRecord =>
        assertFound(
            [...db.channels.values()].find(channel => channel.name === name),
            name,
        ),
});
