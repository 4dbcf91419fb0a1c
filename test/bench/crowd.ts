import {byName} from '../../server/chat/by_name';
import type {Chat} from '../../server/chat/chat';
import {addMember} from '../../server/chat/rules/channels/channel_members';
import {createChannel} from '../../server/chat/rules/channels/channels';
import {viewChannel} from '../../server/chat/rules/channels/reading';
import {createPost} from '../../server/chat/rules/posts/posts';
import {asSeenByOthers, createUser} from '../../server/chat/rules/users/users';

const PEOPLE = 5000;
const CHANNELS = 170;
/** Most people read. */
const WRITERS = 40;
const POSTS_PER_CHANNEL = 60;
/** The first ones. */
const UNREAD_CHANNELS = 10;

const list = <T>(length: number, make: (index: number) => T): T[] => Array.from({length}, (_, index) => make(index));

/** Adds the people and channels of a large company to the small content. Ada is in all the channels. */
export function addCrowd(chat: Chat) {
    const {user, team} = byName(chat);
    const ada = user('ada');
    const people = list(PEOPLE, index =>
        createUser(chat, {
            username: `person${index}`,
            password: '',
            first_name: 'First',
            last_name: `Last ${index}`,
            position: 'Engineer',
        }),
    );
    const channels = list(CHANNELS, index =>
        createChannel(chat, ada, {
            team_id: team('alpha').id,
            type: 'O',
            name: `channel-${index}`,
            display_name: `Channel ${index}`,
            header: 'What this channel is about',
        }),
    );
    const author = (index: number) => people[index % PEOPLE] ?? ada;
    let count = 0;
    const say = (channelId: string, message = 'A sentence or two, as long as people write them on an average day.') =>
        createPost(chat, author(count++ % WRITERS), {channel_id: channelId, message});
    channels.forEach((channel, place) => {
        list(10, index => addMember(chat, author(index), channel));
        list(POSTS_PER_CHANNEL, () => say(channel.id));
        if (place >= UNREAD_CHANNELS) {
            viewChannel(chat, ada, channel);
        }
    });

    return {
        people,
        channels,
        say,
        /** Lets every device that listens know everybody. */
        introduce() {
            for (const person of people) {
                chat.hub.publish('user_updated', {user: asSeenByOthers(chat, person)}, {});
            }
        },
    };
}
