import type {ChannelRecord} from '@/model/channels/types';
import type {Chat} from './chat';
import type {TeamRow, UserRow} from './db';

function only<T>(found: T | undefined, name: string): T {
    if (!found) {
        throw new Error(`There is no ${name}.`);
    }
    return found;
}

/** Lets tests call users, teams and channels by their names. */
export const byName = ({db}: Chat) => ({
    user: (name: string): UserRow =>
        only(
            [...db.users.values()].find(user => user.username === name),
            name,
        ),
    team: (name: string): TeamRow =>
        only(
            [...db.teams.values()].find(team => team.name === name),
            name,
        ),
    channel: (name: string): ChannelRecord =>
        only(
            [...db.channels.values()].find(channel => channel.name === name),
            name,
        ),
});
