import type {ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import {Preferences} from '@/model/settings/preferences';
import type {Chat} from '../../chat';
import {getInnerMap} from '../../db';
import {invalidParam, notFound} from '../../errors';
import {deletePreferences, getPreference, savePreferences} from '../users/preferences';
import {setNotifyProps} from './notify_props';

/*
 * The categories of each user's channel sidebar. Every change is sent to the user's devices, and also updates the
 * preferences that mark favourite channels.
 */

/** The categories that every sidebar has, in this order. */
const DEFAULT_CATEGORIES = [
    {type: 'favorites', display_name: 'Favorites'},
    {type: 'channels', display_name: 'Channels'},
    {type: 'direct_messages', display_name: 'Direct Messages'},
] as const;

type CategoryDraft = Pick<ChannelCategoryRecord, 'type' | 'display_name'> & Partial<ChannelCategoryRecord>;

function createCategoryRecord(chat: Chat, userId: string, teamId: string, draft: CategoryDraft): ChannelCategoryRecord {
    return {id: chat.newId(), user_id: userId, team_id: teamId, sorting: '', channel_ids: [], muted: false, ...draft};
}

/**
 * Returns the channels of the user's sidebar in a team. Direct and group channels are in the sidebar of every team.
 * Archived channels keep their place, in case somebody restores them. Clients hide them.
 */
const getSidebarChannels = ({db}: Chat, userId: string, teamId: string): ChannelRecord[] =>
    [...db.channels.values()].filter(
        ({id, team_id}) => (team_id === teamId || team_id === '') && db.channelMembers.get(id)?.has(userId),
    );

/** Returns the user's categories. Adds channels that are in none of them to the default category of their type. */
export function getCategories(chat: Chat, userId: string, teamId: string): ChannelCategoryRecord[] {
    const ofUser = getInnerMap(chat.db.categories, userId);
    const categories =
        ofUser.get(teamId) ?? DEFAULT_CATEGORIES.map(draft => createCategoryRecord(chat, userId, teamId, draft));
    ofUser.set(teamId, categories);

    const unplaced = new Map(getSidebarChannels(chat, userId, teamId).map(channel => [channel.id, channel]));
    for (const category of categories) {
        category.channel_ids = category.channel_ids.filter(id => unplaced.delete(id));
    }
    for (const {id, team_id} of unplaced.values()) {
        const type = team_id === '' ? 'direct_messages' : 'channels';
        categories.find(category => category.type === type)?.channel_ids.push(id);
    }
    return categories;
}

export function getCategory(chat: Chat, userId: string, teamId: string, categoryId: string): ChannelCategoryRecord {
    const category = getCategories(chat, userId, teamId).find(({id}) => id === categoryId);
    if (!category) {
        throw notFound('sidebar_category');
    }
    return category;
}

type CategoryEvent = 'created' | 'updated' | 'deleted' | 'order_updated';

/** Also saves the favourite channels as preferences, because clients look there. */
function saveFavorites(chat: Chat, userId: string, before: readonly string[], after: readonly string[]): void {
    const category = Preferences.CATEGORY_FAVORITE_CHANNEL;
    const added = after.filter(id => !before.includes(id)).map(name => ({category, name, value: 'true'}));
    const removed = before.filter(id => !after.includes(id)).map(name => ({category, name}));
    if (added.length > 0) {
        savePreferences(chat, userId, added);
    }
    if (removed.length > 0) {
        deletePreferences(chat, userId, removed);
    }
}

const getFavorites = (categories: readonly ChannelCategoryRecord[]): string[] =>
    categories.find(({type}) => type === 'favorites')?.channel_ids ?? [];

/** Mutes or unmutes the channels of a category, like the category itself. */
function applyMuteToChannels(chat: Chat, userId: string, {muted, channel_ids}: ChannelCategoryRecord): void {
    for (const id of channel_ids) {
        const member = chat.db.channelMembers.get(id)?.get(userId);
        if (member) {
            setNotifyProps(chat, member, {mark_unread: muted ? 'mention' : 'all'});
        }
    }
}

/** Changes the user's categories, and sends an event to the user's devices. */
function changeCategories(
    chat: Chat,
    userId: string,
    teamId: string,
    event: CategoryEvent,
    apply: (categories: ChannelCategoryRecord[]) => void,
    data = {},
): void {
    const categories = getCategories(chat, userId, teamId);
    const before = getFavorites(categories);
    apply(categories);
    saveFavorites(chat, userId, before, getFavorites(getCategories(chat, userId, teamId)));
    chat.hub.publish(`sidebar_category_${event}`, data, {user_id: userId, team_id: teamId});
}

/** Removes channels from all categories. */
function removeChannels(categories: readonly ChannelCategoryRecord[], channelIds: readonly string[]): void {
    for (const category of categories) {
        category.channel_ids = category.channel_ids.filter(id => !channelIds.includes(id));
    }
}

/** Removes a channel that the user has left from the sidebar. It would be a favourite again after joining otherwise. */
export function forgetLeftChannel(chat: Chat, userId: string, channelId: string): void {
    for (const [team_id, categories] of chat.db.categories.get(userId) ?? []) {
        if (categories.some(({channel_ids}) => channel_ids.includes(channelId))) {
            removeChannels(categories, [channelId]);
            chat.hub.publish('sidebar_category_updated', {}, {user_id: userId, team_id});
        }
    }
    const favorite = {category: Preferences.CATEGORY_FAVORITE_CHANNEL, name: channelId};
    if (getPreference(chat, userId, favorite.category, favorite.name)) {
        deletePreferences(chat, userId, [favorite]);
    }
}

export type CategoryPatch = Pick<ChannelCategoryRecord, 'display_name' | 'sorting' | 'channel_ids' | 'muted'>;

/**
 * Updates categories, and moves channels into them. Muting a category also mutes its channels. Default categories keep
 * their names.
 */
export function updateCategories(
    chat: Chat,
    userId: string,
    teamId: string,
    patches: ReadonlyMap<ChannelCategoryRecord, CategoryPatch>,
): void {
    changeCategories(chat, userId, teamId, 'updated', categories => {
        for (const {channel_ids} of patches.values()) {
            removeChannels(categories, channel_ids);
        }
        const toggled = [...patches].filter(([category, {muted}]) => category.muted !== muted);
        for (const [category, {display_name, ...patch}] of patches) {
            Object.assign(category, patch, category.type === 'custom' && {display_name});
        }
        // Leaves each channel in one category, once.
        getCategories(chat, userId, teamId);
        for (const [category] of toggled) {
            applyMuteToChannels(chat, userId, category);
        }
    });
}

/** Creates a custom category as the second one of the sidebar, and moves channels into it. */
export function createCategory(
    chat: Chat,
    userId: string,
    teamId: string,
    draft: Pick<ChannelCategoryRecord, 'display_name' | 'channel_ids'>,
): ChannelCategoryRecord {
    if (draft.display_name.trim() === '') {
        throw invalidParam('display_name');
    }
    const category = createCategoryRecord(chat, userId, teamId, {type: 'custom', ...draft});
    changeCategories(chat, userId, teamId, 'created', categories => {
        removeChannels(categories, draft.channel_ids);
        categories.splice(1, 0, category);
    });
    return category;
}

/** Deletes a custom category. Its channels return to the default categories, which can't be deleted. */
export function deleteCategory(chat: Chat, userId: string, category: ChannelCategoryRecord): void {
    if (category.type !== 'custom') {
        throw invalidParam('category_id');
    }
    changeCategories(chat, userId, category.team_id, 'deleted', categories => {
        categories.splice(categories.indexOf(category), 1);
    });
}

/** Sorts the categories. Throws unless `order` has the ids of all of them. */
export function orderCategories(chat: Chat, userId: string, teamId: string, order: readonly string[]): void {
    const present = getCategories(chat, userId, teamId).map(({id}) => id);
    if (order.length !== present.length || !present.every(id => order.includes(id))) {
        throw invalidParam('order');
    }
    const byOrder = (a: ChannelCategoryRecord, b: ChannelCategoryRecord) => order.indexOf(a.id) - order.indexOf(b.id);
    changeCategories(chat, userId, teamId, 'order_updated', categories => categories.sort(byOrder), {order});
}
