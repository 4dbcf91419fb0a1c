/*
 * Lists the bindings that apps have registered for the channel header and runs one when its row is
 * pressed. The press goes through `useBusy` to `runBinding`, which receives the channel as context
 * and callbacks for the possible outcomes: closing the screen, showing a text or showing an error.
 */
import {postEphemeralCallResponseForChannel} from '@/apps/ephemeral_answers';
import {runBinding} from '@/apps/run_binding';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {SlideUpPanelItem} from '@/components/slide_up_panel/slide_up_panel_item';
import {useBusy} from '@/hooks/use_busy';
import {useText} from '@/i18n/use_text';
import {AppBindingLocations} from '@/model/apps/constants';
import type {AppBindingRecord} from '@/model/apps/types';
import {Alert} from '@/navigation/alert';
import {useDispatch, useSelector} from '@/store/react';
import {makeAppBindingsSelector} from '@/store/selectors/apps';

interface Props {
    channelId: string;
    /** Called once the app has answered without an error, or before a form opens. */
    close: () => Promise<void>;
}

function ChannelHeaderBindingRow({binding, channelId, close}: Props & {binding: AppBindingRecord}) {
    const text = useText();
    const dispatch = useDispatch();
    const {isBusy, run} = useBusy();
    const submit = () =>
        dispatch(
            runBinding(
                binding,
                {channel_id: channelId},
                {
                    closeScreen: close,
                    // A text answer is posted to the channel, so it is read there and not on this
                    // screen; an error appears as an alert instead.
                    showText: (message, response) =>
                        dispatch(postEphemeralCallResponseForChannel(response, message, channelId)),
                    showError: message => Alert.alert(text('mobile.general.error.title'), message),
                },
            ),
        );
    return (
        <SlideUpPanelItem
            icon={{uri: binding.icon}}
            text={binding.label}
            busy={isBusy}
            trailing={<OrvicIcon name="chevron-right" />}
            onPress={() => run(submit)}
        />
    );
}

/**
 * Created once for the module, so that each render passes the same selector to `useSelector`. It
 * is given only the state and not `channelId`, hence the demand that the id be the current
 * channel's.
 */
const getBindings = makeAppBindingsSelector(AppBindingLocations.CHANNEL_HEADER_ICON);

/** The actions that apps offer in the current channel. `channelId` has to be its id. */
export const ChannelHeaderBindings = (props: Props) => (
    <div className="group">
        {useSelector(getBindings).map(binding => (
            <ChannelHeaderBindingRow key={binding.app_id + binding.location} binding={binding} {...props} />
        ))}
    </div>
);
