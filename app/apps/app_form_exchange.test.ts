/*
 * Takes app forms from opening to closing against a chat in which `ada` has entered the `planning`
 * channel. Each test opens its own order form with `openOrder`, then changes fields, submits and
 * reads the form's state. The chat and `ada`'s store are shared by the tests, so posts and a
 * replaced `fetch` outlast the test that caused them.
 */
import {expect, it} from 'vitest';
import type {Choice} from '@/model/forms/fields';
import {startChat} from '../../test/support/chat';
import {enterChannel} from '../../test/support/enter_channel';
import {AppFormExchange} from './app_form_exchange';
import {askApp} from './ask_app';

const chat = await startChat();
const ada = await enterChannel(await chat.signIn('ada'), 'planning');
const choice = (text: string): Choice => ({text, value: text});

async function openOrder() {
    const call = {path: '/order', context: {app_id: 'garden', channel_id: ada.channelId}};
    const {data} = await ada.dispatch(askApp(call, 'form'));
    const closed: string[] = [];
    const exchange = new AppFormExchange({form: data?.form ?? {}, call}, ada, () => closed.push('closed'));
    // Checks `isWanted` only when the form reports a change, so it has to be called before the
    // awaited change arrives.
    const until = (isWanted: () => boolean) =>
        new Promise<void>(resolve => {
            const stop = exchange.form.subscribe(() => {
                if (isWanted()) {
                    stop();
                    resolve();
                }
            });
        });
    // A spread copies own properties only. That is enough here because `change`, `handleSubmit`
    // and `performLookup` are arrow functions in fields, which stay bound to the exchange.
    return {...exchange, exchange, closed, until, get: exchange.form.getState};
}

it('submits a form in two steps, and keeps the values when the app returns an error', async () => {
    const {change, handleSubmit, get, closed} = await openOrder();
    await handleSubmit({when: 'today'});
    expect(get().fieldErrors).toEqual({crop: 'This field is required.', grams: 'This field is required.'});

    change('crop', choice('beans'));
    // 600 is outside the app's range of 1 to 500. `send` returns the refusal as errors and shows
    // no new step, so the values stay.
    change('grams', '600');
    await handleSubmit({when: 'today'});
    expect(get()).toMatchObject({
        values: {grams: '600', crop: choice('beans')},
        fieldErrors: {grams: 'Between 1 and 500, please.'},
        formError: {text: 'The order cannot go out yet.'},
    });

    // With 50 the app answers with another form, which `openForm` shows as the next step with its
    // own values.
    change('grams', '50');
    await handleSubmit({when: 'today'});
    expect(get()).toMatchObject({
        introduction: 'You order **50 g of beans**.',
        values: {order: '50 g of beans', sure: false},
    });
    await handleSubmit();
    expect(get().fieldErrors).toEqual({sure: 'Only orders that are right go out.'});
    expect(closed).toEqual([]);

    change('sure', true);
    // The second call starts before the first is answered. One close and one post show that the
    // order went out once.
    await Promise.all([handleSubmit(), handleSubmit()]);
    expect(closed).toEqual(['closed']);
    const said = [...ada.getState().entities.posts.posts.values()].map(({message}) => message);
    expect(said.filter(message => message?.startsWith('Ordered'))).toEqual(['Ordered: 50 g of beans :seedling:']);
});

it('refreshes the form after a choice, and keeps what is typed meanwhile', async () => {
    const {change, performLookup, until, get} = await openOrder();
    change('crop', choice('beans'));
    change('note', 'Soon');
    change('crop', choice('peppers'));
    // The request for peppers has already been built with the note `Soon`. The refreshed form must
    // not put that older text back.
    change('note', 'Soon, please');
    await until(() => get().fields.some(({name}) => name === 'varieties'));
    expect(get().fields.find(({name}) => name === 'varieties')).toMatchObject({
        options: [
            {text: 'Padron', value: 'padron'},
            {text: 'Yolo Wonder', value: 'yolo_wonder'},
        ],
    });
    expect(get().values).toMatchObject({crop: choice('peppers'), note: 'Soon, please'});
    expect(await performLookup('supplier', 'bing')).toEqual({
        data: [{text: 'Bingen & Sons', value: 'bingen_&_sons'}],
    });
});

it('can be submitted again after an invalid answer', async () => {
    const {change, handleSubmit, get} = await openOrder();
    change('crop', choice('beans'));
    change('grams', '50');
    const {fetch} = ada.client.environment;
    for (const answer of ['{"markdown":5}', '{"type":"form","form":{"fields":[{"name":"crop","label":{}}]}}']) {
        ada.client.environment.fetch = async () => new Response(answer);
        await handleSubmit({when: 'today'});
        const formError = {text: 'Received invalid response from the server.'};
        expect(get()).toMatchObject({isSubmitting: false, formError});
    }
    // Later requests need the real answers again. The next submission changes no field, so it also
    // shows that the values survived both failures.
    ada.client.environment.fetch = fetch;
    await handleSubmit({when: 'today'});
    expect(get().introduction).toBe('You order **50 g of beans**.');
});
