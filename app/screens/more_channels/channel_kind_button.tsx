/*
 * Lets the user switch between the kinds of channels to browse. The kinds and their labels come
 * from `CHANNEL_KINDS`, and the parent owns the choice.
 */
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {useText} from '@/i18n/use_text';
import {showBottomSheetWithOptions} from '@/navigation/open/bottom_sheet';
import {useSelector} from '@/store/react';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import {CHANNEL_KINDS, type ChannelKindName, channelKindNames} from './channel_kinds';
import styles from './more_channels.module.css';

const getOfferedKinds = (state: GlobalState) => channelKindNames.filter(name => CHANNEL_KINDS[name].isOffered(state));

interface Props {
    kind: ChannelKindName;
    /**
     * Also called with the current kind if the chosen option stands for none, so it must put up
     * with an unchanged value.
     */
    onChange: (kind: ChannelKindName) => void;
}

/** Shows the kind of channels in the list, and opens the menu of all kinds. Hidden if there is only one. */
export function ChannelKindButton({kind, onChange}: Props) {
    const text = useText();
    // The selector builds a new array on each call. Comparing the contents keeps unrelated changes
    // in the store from rendering the button again.
    const offered = useSelector(getOfferedKinds, sameFields);
    // Cancel comes after the kinds. With two kinds offered it has index 2, where `offered` has
    // nothing, so the current kind is kept.
    const showMenu = () =>
        showBottomSheetWithOptions(
            {
                title: text('more_channels.dropdownTitle'),
                options: [...offered.map(name => text(CHANNEL_KINDS[name].name)), text('mobile.post.cancel')],
            },
            index => onChange(offered[index] ?? kind),
        );
    return (
        offered.length > 1 && (
            <div className={concatStyles('column', styles.kind)}>
                <Chip onPress={showMenu} testID="more_channels.kind">
                    {text(CHANNEL_KINDS[kind].shown)}
                    <OrvicIcon name="menu-down" className="icon-small" />
                </Chip>
            </div>
        )
    );
}
