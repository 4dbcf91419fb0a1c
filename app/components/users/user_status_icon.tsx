import {type GlyphName, glyphs} from '@/components/icons/icon_glyphs';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';

const OFFLINE: [GlyphName, MessageId] = ['circle-outline', 'mobile.set_status.offline'];

const STATUS_ICONS: Partial<Record<string, [GlyphName, MessageId]>> = {
    [General.AWAY]: ['clock', 'mobile.set_status.away'],
    [General.DND]: ['minus-circle', 'mobile.set_status.dnd'],
    [General.ONLINE]: ['check-circle', 'mobile.set_status.online'],
};

/** The icon for a user's status: online, away or do not disturb. Others, such as out of office, look like offline. */
export function UserStatusIcon({status}: {status: string}) {
    const text = useText();
    const [glyph, label] = STATUS_ICONS[status] ?? OFFLINE;
    return (
        <svg
            viewBox="0 0 24 24"
            role="img"
            aria-label={text(label)}
            className={`status status-${status}`}
            data-testid={`user_status.icon.${status}`}
        >
            <path d={glyphs[glyph]} />
        </svg>
    );
}
