import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import type {BarText} from '@/navigation/types';

interface Props {
    /** The middle part of the test id: "leave" in `channel_info.leave.action`. */
    id: string;
    icon: GlyphName;
    label: MessageId;
    value?: string | number;
    tone?: 'danger';
    /** Shows that the row opens another screen. */
    rightArrow?: boolean;
    /** Called with the label, which can be the title of the next screen. */
    action: (title: BarText) => void;
}

/** An action on the current channel. */
export function ChannelInfoActionRow({id, icon, label, value, tone, rightArrow, action}: Props) {
    const text = useText();
    return (
        <Row
            icon={icon}
            tone={tone}
            title={text(label)}
            value={value}
            trailing={rightArrow && <OrvicIcon name="chevron-right" />}
            onPress={() => action({id: label})}
            testID={`channel_info.${id}.action`}
        />
    );
}
