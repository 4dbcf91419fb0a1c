/*
 * Runs the custom emoji actions for two users of one test chat: ada changes the server's emoji,
 * and ben's store shows what each lookup or listing brings in. The steps share ben's store and
 * build on each other, so their order matters.
 */
import {expect, it} from 'vitest';
import {getMissingEmojiNames} from '@/store/selectors/emojis/emojis';
import {getReactionsForPost} from '@/unused/actions/load_reactions';
import {createCustomEmoji, deleteCustomEmoji, getAllCustomEmojis} from '@/unused/actions/manage_custom_emojis';
import {getCustomEmojiIdsSortedByName} from '@/unused/selectors/emojis';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {PICTURE} from '../../../test/support/share';
import {watchTraffic} from '../../../test/support/traffic';
import {getCustomEmojiForReaction, getCustomEmojisInText} from './custom_emojis';

const chat = await startChat();
const image = new Blob([new Uint8Array(PICTURE.buffer)], {type: PICTURE.mimeType});

it('creates, lists, looks up and deletes custom emoji', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    const names = () => {
        const state = ben.getState();
        return getCustomEmojiIdsSortedByName(state).map(id => state.entities.emojis.customEmoji[id]?.name);
    };
    // Created out of alphabetical order, so that the later expectations also prove the sorting.
    for (const name of ['sprout', 'beet', 'leek']) {
        await ada.dispatch(createCustomEmoji({name}, image));
    }

    await ben.dispatch(getCustomEmojisInText('More :sprout: than :nettle:'));
    // The text leads to a lookup of its own names only, so beet and leek stay unknown to ben. The
    // server has no nettle, and that name is kept as missing.
    expect(names()).toEqual(['sprout']);
    expect([...getMissingEmojiNames(ben.getState())]).toEqual(['nettle']);
    // None of the next three calls may reach the server: sprout is stored, nettle is stored as
    // missing, and joy is a built-in emoji.
    const {take} = watchTraffic(ben);
    await ben.dispatch(getCustomEmojisInText(':sprout: :nettle:'));
    await ben.dispatch(getCustomEmojiForReaction('nettle'));
    await ben.dispatch(getCustomEmojiForReaction('joy'));
    expect(take().requests).toEqual([]);

    const {id} = ben.find('Monday is fine.');
    await ada.client.addReaction(ada.getState().entities.users.currentUserId, id, 'leek');
    expect(await ben.dispatch(getReactionsForPost(id))).toMatchObject([{emoji_name: 'leek'}]);
    // The leek emoji may arrive after the reactions have been returned, so the test waits for it.
    await ben.until(() => names().includes('leek'));

    // A listing that fails must leave the stored emoji as they were. The same call then succeeds
    // and adds beet, which ben had not looked up before.
    chat.controls.fail('GET /emoji');
    await ben.dispatch(getAllCustomEmojis(2));
    expect(names()).toEqual(['leek', 'sprout']);
    await ben.dispatch(getAllCustomEmojis(2));
    expect(names()).toEqual(['beet', 'leek', 'sprout']);

    // The names are sorted, so the first ID is that of beet.
    const [beet = ''] = getCustomEmojiIdsSortedByName(ben.getState());
    await ada.dispatch(deleteCustomEmoji(beet));
    await ben.dispatch(getAllCustomEmojis());
    expect(names()).toEqual(['leek', 'sprout']);

    ben.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: {EnableCustomEmoji: 'false'}});
    // Drops the requests recorded so far, so that the check below sees only those for radish. With
    // custom emoji switched off, even a name that was never looked up causes none.
    take();
    await ben.dispatch(getCustomEmojiForReaction('radish'));
    expect(take().requests).toEqual([]);
});
