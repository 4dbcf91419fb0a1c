/*
 * Shows one channel as a selectable row with an icon, its name and, if it has one, its purpose.
 * The parent passes just an id, and the row reads the rest from the store, so it follows later
 * changes to the channel. The selection props go through to `SelectableRow` untouched.
 */
import {memo} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {SelectableRow, type SelectableRowProps} from '@/components/kit/rows/selectable_row';
import {useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';

interface Props extends Pick<SelectableRowProps, 'enabled' | 'selectable' | 'selected'> {
    id: string;
    isArchived?: boolean;
    onPress?: (channelId: string) => void;
    testID?: string;
}

/** A channel in a picker, with its purpose. Hidden if the channel is not in the store. */
export const ChannelListRow = memo(function ChannelListRow({id, isArchived = false, onPress, ...row}: Props) {
    const channel = useSelector(state => getChannel(state, id));
    if (!channel) {
        return null;
    }
    // Being archived wins over this choice below, so an archived shared channel gets the archive
    // icon.
    const icon = channel.shared ? 'circle-multiple-outline' : 'globe';
    // Without `onPress`, the row receives undefined instead of a function that does nothing.
    return (
        <SelectableRow {...row} onPress={onPress && (() => onPress(id))}>
            <OrvicIcon name={isArchived ? 'archive-outline' : icon} />
            <span className="row-text">
                <span className="line">{channel.display_name}</span>
                {channel.purpose && <small className="line">{channel.purpose}</small>}
            </span>
        </SelectableRow>
    );
});
