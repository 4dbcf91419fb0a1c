/*
 * Checks what dismissing an alert does, which alerts are queued, and what signing out leaves of
 * them. The first test only looks at the records that `describeAlert` returns, while the others
 * put alerts into the shared queue `alerts`. Each of those must leave the queue empty, since the
 * next one reads its first entry.
 */
import {expect, it, vi} from 'vitest';
import {Alert, type AlertButton, type AlertOptions, alerts, closeAlertsOfUser, describeAlert} from './alert';

/**
 * Each button reports its text to this one spy, so the last call tells which button was pressed.
 */
const pressed = vi.fn();
const button = (text: string, style?: AlertButton['style']): AlertButton => ({
    text,
    style,
    onPress: () => pressed(text),
});

// The last two columns are the expected `cancelable` and the button pressed on dismissal. With an
// explicit `cancelable: true`, a single button no longer stands in for a cancel button, so
// "Settings" isn't pressed.
it.each<[string, AlertButton[], AlertOptions | undefined, boolean, string | undefined]>([
    ['nothing in a message', [], undefined, true, undefined],
    ['the only button', [button('OK')], undefined, true, 'OK'],
    ['the cancel button', [button('Cancel', 'cancel'), button('Delete', 'destructive')], undefined, true, 'Cancel'],
    ['no choice without a cancel button', [button('Yes'), button('No')], undefined, false, undefined],
    ['no destructive button', [button('Exit', 'destructive')], undefined, false, undefined],
    ['no other button', [button('Settings')], {cancelable: true}, true, undefined],
    ['nothing if it is not cancelable', [button('OK')], {cancelable: false}, false, undefined],
])('dismissing an alert presses %s', (_name, buttons, options, cancelable, expected) => {
    // Otherwise `lastCall` could still hold the button of the case before.
    pressed.mockClear();
    const alert = describeAlert('Title', 'Text', buttons, options);
    expect(alert.cancelable).toBe(cancelable);
    if (cancelable) {
        alert.onDismiss?.();
    }
    expect(pressed.mock.lastCall?.[0]).toBe(expected);
});

it('shows a message once that comes again while it is open, but each question', () => {
    Alert.alert('Not sent');
    Alert.alert('Not sent');
    Alert.alert('Delete?', '', [button('Yes')]);
    Alert.alert('Delete?', '', [button('Yes')]);
    const titles: string[] = [];
    // Reads the queue in the order of showing and empties it on the way.
    for (let open = alerts.first(); open; open = alerts.first()) {
        titles.push(open.item.title);
        alerts.removeFirst();
    }
    expect(titles).toEqual(['Not sent', 'Delete?', 'Delete?']);
});

it('signing out presses no button, and leaves open what is about the device', () => {
    pressed.mockClear();
    Alert.alert('Delete?', '', [button('Delete'), button('Cancel', 'cancel')]);
    Alert.alert('Not secured', '', [button('Exit')], {staysAfterSignOut: true});
    closeAlertsOfUser();
    expect(alerts.first()?.item.title).toBe('Not secured');
    expect(pressed).not.toHaveBeenCalled();
    alerts.removeFirst();
    expect(alerts.first()).toBeUndefined();
});
