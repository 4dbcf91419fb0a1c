import {useSelector} from 'react-redux';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';
import {getStatusForUserId} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

const OFFLINE: [GlyphName, MessageId] = ['circle-outline', 'mobile.set_status.offline'];

const looks: Partial<Record<string, [GlyphName, MessageId]>> = {
    [General.AWAY]: ['clock', 'mobile.set_status.away'],
    [General.DND]: ['minus-circle', 'mobile.set_status.dnd'],
    [General.ONLINE]: ['check-circle', 'mobile.set_status.online'],
};

interface Props {
    /** The stored status of `userId` when left out. */
    status?: string | null;
    userId?: string;
    size?: number;
}

export function UserStatusIcon({status: given, userId = '', size}: Props) {
    const text = useText();
    const status = useSelector((state: GlobalState) => given || getStatusForUserId(state, userId) || General.OFFLINE);
    const [glyph, label] = looks[status] ?? OFFLINE;
    return (
        <span
            role="img"
            aria-label={text(label)}
            className={`status status-${status}`}
            style={{width: size, height: size}}
            data-testid={`user_status.icon.${status}`}
        >
            <OrvicIcon name={glyph} />
        </span>
    );
}
