import {expect, it, vi} from 'vitest';
import {type AlertButton, type AlertOptions, describeAlert} from './alert';

const pressed = vi.fn();
const button = (text: string, style?: AlertButton['style']): AlertButton => ({
    text,
    style,
    onPress: () => pressed(text),
});

it.each<[string, AlertButton[], AlertOptions | undefined, boolean, string | undefined]>([
    ['a mere message', [], undefined, true, undefined],
    ['the only button', [button('OK')], undefined, true, 'OK'],
    ['the cancel button', [button('Cancel', 'cancel'), button('Delete', 'destructive')], undefined, true, 'Cancel'],
    ['a choice without a way out', [button('Yes'), button('No')], undefined, false, undefined],
    ['nothing that destroys', [button('Exit', 'destructive')], undefined, false, undefined],
    ['no button that was not pressed', [button('Settings')], {cancelable: true}, true, undefined],
    ['nothing where it must be answered', [button('OK')], {cancelable: false}, false, undefined],
])('dismissing an alert stands for %s', (_name, buttons, options, cancelable, expected) => {
    pressed.mockClear();
    const alert = describeAlert('Title', 'Text', buttons, options);
    expect(alert.cancelable).toBe(cancelable);
    if (cancelable) {
        alert.onDismiss?.();
    }
    expect(pressed.mock.lastCall?.[0]).toBe(expected);
});
