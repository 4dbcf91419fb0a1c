import {openLink} from '@/alerts/open_link';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {BuildConfig} from '@/config';
import {useText} from '@/i18n/use_text';
import type {UserRecord} from '@/model/users/types';
import {fillInUser} from './fill_in_user';

/**
 * Rows that the build configures. Those of the type "link" open an external page about the user, the others do nothing.
 */
export function ProfileLinks({user}: {user: UserRecord}) {
    const text = useText();
    return BuildConfig.ExperimentalProfileLinks?.map(({type, url, defaultMessage, textId, icon, iconSize}) => (
        <Row
            key={defaultMessage}
            leading={<OrvicIcon name={icon as GlyphName} size={iconSize} />}
            tone="accent"
            title={textId ? text(textId) : defaultMessage}
            onPress={type === 'link' ? () => openLink(fillInUser(url, user)) : undefined}
            testID="user_profile.additional_options.action"
        />
    ));
}
