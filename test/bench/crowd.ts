import {byName} from '../../server/chat/by_name';
import type {Chat} from '../../server/chat/chat';
import {addMember} from '../../server/chat/rules/channels/channel_members';
import {createChannel} from '../../server/chat/rules/channels/channels';
import {viewChannel} from '../../server/chat/rules/channels/reading';
import {createPost} from '../../server/chat/rules/posts/posts';
import {createUser, toPublicRecord} from '../../server/chat/rules/users/users';

const USER_COUNT = 5000;
const CHANNEL_COUNT = 170;
/** The number of users who write posts. */
const AUTHOR_COUNT = 40;
const POSTS_PER_CHANNEL = 60;
const UNREAD_CHANNEL_COUNT = 10;
/** Measurements put posts of their own into the last channels. */
const EMPTY_CHANNEL_COUNT = 5;

const createList = <T>(length: number, make: (index: number) => T): T[] =>
    Array.from({length}, (_, index) => make(index));

/**
 * Adds the users, channels and posts of a large company to the small chat. Ada is in all channels, and has read all but
 * ten.
 */
export function addCrowd(chat: Chat) {
    const {user, team} = byName(chat);
    const ada = user('ada');
    const people = createList(USER_COUNT, index =>
        createUser(chat, {
            username: `person${index}`,
            password: '',
            first_name: 'First',
            last_name: `Last ${index}`,
            position: 'Engineer',
        }),
    );
    const channels = createList(CHANNEL_COUNT, index =>
        createChannel(chat, ada, {
            team_id: team('alpha').id,
            type: 'O',
            name: `channel-${index}`,
            display_name: `Channel ${index}`,
            header: 'What this channel is about',
        }),
    );
    const getAuthor = (index: number) => people[index % USER_COUNT] ?? ada;
    let count = 0;
    /** Posts as one of the authors, each in turn. */
    const postMessage = (
        channelId: string,
        message = 'A sentence or two, as long as people write them on an average day.',
    ) => createPost(chat, getAuthor(count++ % AUTHOR_COUNT), {channel_id: channelId, message});
    channels.forEach((channel, place) => {
        createList(10, index => addMember(chat, getAuthor(index), channel));
        if (place < CHANNEL_COUNT - EMPTY_CHANNEL_COUNT) {
            createList(POSTS_PER_CHANNEL, () => postMessage(channel.id));
        }
        if (place >= UNREAD_CHANNEL_COUNT) {
            viewChannel(chat, ada, channel);
        }
    });

    return {
        people,
        channels,
        emptyChannels: channels.slice(-EMPTY_CHANNEL_COUNT),
        postMessage,
        /** Sends an event for each added user to the connected devices. */
        publishUsers() {
            for (const person of people) {
                chat.hub.publish('user_updated', {user: toPublicRecord(chat, person)}, {});
            }
        },
    };
}
