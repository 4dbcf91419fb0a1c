/*
 * Checks that sidebar categories stay consistent while channels are moved, archived, left and
 * rejoined, and while a category is muted. Each test builds its own sample chat and calls the
 * rules directly. The first test is one sequence on a shared chat, so each expectation depends on
 * the steps before it.
 */
import {expect, test, vi} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {getPreference} from '../users/preferences';
import {createCategory, deleteCategory, getCategories, updateCategories} from './categories';
import {joinChannel, leaveChannel} from './channel_members';
import {archiveChannel} from './channels';

test('each channel is in exactly one category', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    const ben = user('ben');
    const [planning, books] = [channel('planning'), channel('books')];
    // Maps category names to sorted channel names, so order within a category isn't checked. A
    // channel with an empty display name shows as 'Ada'.
    const sidebar = () =>
        Object.fromEntries(
            getCategories(chat, ben.id, planning.team_id).map(({display_name, channel_ids}) => [
                display_name,
                channel_ids.map(id => chat.db.channels.get(id)?.display_name || 'Ada').sort(),
            ]),
        );
    const isFavorite = () => getPreference(chat, ben.id, 'favorite_channel', planning.id);
    const people = ['Ada', 'ada, ben, cleo'];
    const rest = ['Budget', 'Off-Topic', 'Town Square'];
    expect(sidebar()).toEqual({
        Favorites: [],
        Channels: ['Books', 'Budget', 'Off-Topic', 'Planning', 'Town Square'],
        'Direct Messages': people,
    });

    // The id 'unknown' matches no sidebar channel, so getCategories filters it out again.
    const draft = {display_name: 'Work', channel_ids: [planning.id, books.id, 'unknown']};
    const work = createCategory(chat, ben.id, planning.team_id, draft);
    const setFavorites = (channel_ids: string[]) => {
        // Favorites stays first because createCategory inserts at index 1. The stored record must
        // be the map key, since updateCategories assigns the patch to it.
        const [favorites] = getCategories(chat, ben.id, planning.team_id);
        if (favorites) {
            updateCategories(chat, ben.id, planning.team_id, new Map([[favorites, {...favorites, channel_ids}]]));
        }
    };
    setFavorites([planning.id]);
    expect(sidebar()).toEqual({Favorites: ['Planning'], Work: ['Books'], Channels: rest, 'Direct Messages': people});
    expect(isFavorite()).toBe('true');

    // Archiving keeps the membership, so Books stays in Work.
    archiveChannel(chat, user('ada'), books);
    expect(sidebar()).toMatchObject({Work: ['Books']});

    // Planning is now in no category, so the next getCategories call puts it into Channels.
    setFavorites([]);
    deleteCategory(chat, ben.id, work);
    leaveChannel(chat, ben, channel('budget'));
    expect(sidebar()).toEqual({
        Favorites: [],
        Channels: ['Books', 'Off-Topic', 'Planning', 'Town Square'],
        'Direct Messages': people,
    });
    expect(isFavorite()).toBeUndefined();

    setFavorites([planning.id]);
    // Don't call sidebar() between leaving and rejoining: getCategories would drop the id itself
    // and hide a missing cleanup in leaveChannel.
    leaveChannel(chat, ben, planning);
    joinChannel(chat, ben, planning);
    expect(sidebar()).toMatchObject({Favorites: []});
    expect(isFavorite()).toBeUndefined();
});

test('muting a category sends one event for each of its channels', () => {
    const chat = smallChat({siteUrl: ''});
    const {user, channel} = byName(chat);
    const {id, team_id} = channel('planning');
    const [category] = getCategories(chat, user('ben').id, team_id);
    const publish = vi.spyOn(chat.hub, 'publish');
    if (category) {
        // The repeated id collapses to one before muting is applied, hence one event instead of
        // three.
        const patch = {...category, muted: true, channel_ids: [id, id, id]};
        updateCategories(chat, user('ben').id, team_id, new Map([[category, patch]]));
    }
    expect(publish.mock.calls.filter(([event]) => event === 'channel_member_updated')).toHaveLength(1);
    expect(chat.db.channelMembers.get(id)?.get(user('ben').id)?.notify_props.mark_unread).toBe('mention');
});
