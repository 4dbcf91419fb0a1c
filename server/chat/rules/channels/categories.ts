import type {ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import {Preferences} from '@/model/settings/preferences';
import type {Chat} from '../../chat';
import {inner} from '../../db';
import {invalidParam, notFound} from '../../errors';
import {deletePreferences, savePreferences} from '../users/preferences';
import {setNotifyProps} from './channel_members';

/** The categories that every sidebar has, in this order. */
const DEFAULTS = [
    {type: 'favorites', display_name: 'Favorites'},
    {type: 'channels', display_name: 'Channels'},
    {type: 'direct_messages', display_name: 'Direct Messages'},
] as const;

type CategoryDraft = Pick<ChannelCategoryRecord, 'type' | 'display_name'> & Partial<ChannelCategoryRecord>;

function makeCategory(chat: Chat, userId: string, teamId: string, draft: CategoryDraft): ChannelCategoryRecord {
    return {id: chat.newId(), user_id: userId, team_id: teamId, sorting: '', channel_ids: [], muted: false, ...draft};
}

/** The live channels that the user's sidebar shows in a team; conversations show in every team. */
const sidebarChannels = ({db}: Chat, userId: string, teamId: string): ChannelRecord[] =>
    [...db.channels.values()].filter(
        ({id, team_id, delete_at}) =>
            !delete_at && (team_id === teamId || team_id === '') && db.channelMembers.get(id)?.has(userId),
    );

/** The user's categories, with every channel in exactly one of them: new ones go to their kind's default category. */
export function getCategories(chat: Chat, userId: string, teamId: string): ChannelCategoryRecord[] {
    const ofUser = inner(chat.db.categories, userId);
    const categories = ofUser.get(teamId) ?? DEFAULTS.map(draft => makeCategory(chat, userId, teamId, draft));
    ofUser.set(teamId, categories);

    const unplaced = new Map(sidebarChannels(chat, userId, teamId).map(channel => [channel.id, channel]));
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

/** Being a favourite is also a preference, which is how clients know it of a single channel. */
function keepFavorites(chat: Chat, userId: string, before: readonly string[], after: readonly string[]): void {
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

const favoritesIn = (categories: readonly ChannelCategoryRecord[]): string[] =>
    categories.find(({type}) => type === 'favorites')?.channel_ids ?? [];

/** A category that is muted or not hands that on to its channels. */
function muteChannels(chat: Chat, userId: string, {muted, channel_ids}: ChannelCategoryRecord): void {
    for (const id of channel_ids) {
        const member = chat.db.channelMembers.get(id)?.get(userId);
        if (member) {
            setNotifyProps(chat, member, {mark_unread: muted ? 'mention' : 'all'});
        }
    }
}

/** Changes the sidebar and tells the user's devices. */
function change(
    chat: Chat,
    userId: string,
    teamId: string,
    event: CategoryEvent,
    apply: (categories: ChannelCategoryRecord[]) => void,
    data = {},
): void {
    const categories = getCategories(chat, userId, teamId);
    const before = favoritesIn(categories);
    apply(categories);
    keepFavorites(chat, userId, before, favoritesIn(getCategories(chat, userId, teamId)));
    chat.hub.publish(`sidebar_category_${event}`, data, {user_id: userId, team_id: teamId});
}

/** Takes channels out of wherever they are, so that they can be put elsewhere. */
function pickUp(categories: readonly ChannelCategoryRecord[], channelIds: readonly string[]): void {
    for (const category of categories) {
        category.channel_ids = category.channel_ids.filter(id => !channelIds.includes(id));
    }
}

export type CategoryPatch = Pick<ChannelCategoryRecord, 'display_name' | 'sorting' | 'channel_ids' | 'muted'>;

/** Channels move into the patched categories; the default ones keep their names. */
export function updateCategories(
    chat: Chat,
    userId: string,
    teamId: string,
    patches: ReadonlyMap<ChannelCategoryRecord, CategoryPatch>,
): void {
    change(chat, userId, teamId, 'updated', categories => {
        for (const {channel_ids} of patches.values()) {
            pickUp(categories, channel_ids);
        }
        for (const [category, {display_name, ...patch}] of patches) {
            const wasMuted = category.muted;
            Object.assign(category, patch, category.type === 'custom' && {display_name});
            if (category.muted !== wasMuted) {
                muteChannels(chat, userId, category);
            }
        }
    });
}

export function createCategory(
    chat: Chat,
    userId: string,
    teamId: string,
    draft: Pick<ChannelCategoryRecord, 'display_name' | 'channel_ids'>,
): ChannelCategoryRecord {
    if (draft.display_name.trim() === '') {
        throw invalidParam('display_name');
    }
    const category = makeCategory(chat, userId, teamId, {type: 'custom', ...draft});
    change(chat, userId, teamId, 'created', categories => {
        pickUp(categories, draft.channel_ids);
        categories.splice(1, 0, category);
    });
    return category;
}

export function deleteCategory(chat: Chat, userId: string, category: ChannelCategoryRecord): void {
    if (category.type !== 'custom') {
        throw invalidParam('category_id');
    }
    change(chat, userId, category.team_id, 'deleted', categories => {
        categories.splice(categories.indexOf(category), 1);
    });
}

export function orderCategories(chat: Chat, userId: string, teamId: string, order: readonly string[]): void {
    const present = getCategories(chat, userId, teamId).map(({id}) => id);
    if (order.length !== present.length || !present.every(id => order.includes(id))) {
        throw invalidParam('order');
    }
    const byOrder = (a: ChannelCategoryRecord, b: ChannelCategoryRecord) => order.indexOf(a.id) - order.indexOf(b.id);
    change(chat, userId, teamId, 'order_updated', categories => categories.sort(byOrder), {order});
}
