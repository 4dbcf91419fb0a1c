import {useRef} from 'react';
import {postEphemeralCallResponseForChannel} from '@/apps/ephemeral_answers';
import {runBinding} from '@/apps/run_binding';
import {SlideUpPanelItem} from '@/components/slide_up_panel/slide_up_panel_item';
import {useText} from '@/i18n/use_text';
import {AppBindingLocations} from '@/model/apps/constants';
import type {AppBindingRecord} from '@/model/apps/types';
import {Alert} from '@/navigation/alert';
import {useDispatch, useSelector} from '@/store/react';
import {makeAppBindingsSelector} from '@/store/selectors/apps';

const getBindings = makeAppBindingsSelector(AppBindingLocations.CHANNEL_HEADER_ICON);

interface Props {
    channelId: string;
    close: () => Promise<void>;
}

/** What apps offer to do in a channel. */
export function ChannelHeaderBindings({channelId, close}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const bindings = useSelector(getBindings);
    const running = useRef(new Set<AppBindingRecord>());

    const run = async (binding: AppBindingRecord) => {
        if (running.current.has(binding)) {
            return;
        }
        running.current.add(binding);
        await dispatch(
            runBinding(
                binding,
                {channel_id: channelId},
                {
                    leave: close,
                    say: (words, answer) => dispatch(postEphemeralCallResponseForChannel(answer, words, channelId)),
                    fail: words => Alert.alert(text('mobile.general.error.title'), words),
                },
            ),
        );
        running.current.delete(binding);
    };
    return (
        bindings.length > 0 && (
            <div className="group">
                {bindings.map(binding => (
                    <SlideUpPanelItem
                        key={binding.app_id + binding.location}
                        icon={{uri: binding.icon}}
                        text={binding.label}
                        onPress={() => run(binding)}
                    />
                ))}
            </div>
        )
    );
}
