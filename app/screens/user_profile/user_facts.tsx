/*
 * Lists what is known about a user as pairs of label and value. `UserFacts` reads the settings and
 * the extra records from the store, and picks the rows: a bot gets its description, everyone else
 * the facts that have a value and that the configuration allows. `Fact` gives the rows their
 * common markup and test ids. The custom status has a component of its own, which follows the
 * store, so clearing it needs no callback to the list.
 */
import type {ReactNode} from 'react';
import {unsetCustomStatus} from '@/actions/users/custom_status';
import {tell} from '@/alerts/alerts';
import {ChannelIcon} from '@/components/channels/channel_icon';
import {EmojiView} from '@/components/emoji_view';
import {IntlText} from '@/components/text/intl_text';
import {TimeText} from '@/components/text/time_text';
import {CustomStatusClearButton} from '@/components/users/custom_status_clear_button';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useCustomStatus} from '@/hooks/use_custom_status';
import {useNow} from '@/hooks/use_now';
import type {MessageId} from '@/i18n/messages';
import {getUserCurrentTimezone} from '@/model/users/timezone';
import type {UserRecord} from '@/model/users/types';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {usesMilitaryTime} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone, isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import {isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import {getBotAccounts} from '@/store/selectors/users/users';
import styles from './user_profile.module.css';

interface FactProps {
    /**
     * Becomes part of the test ids and is not shown to the user.
     */
    name: string;
    label: ReactNode;
    children: ReactNode;
    /** The prefix of the test ids. */
    block?: string;
}

/**
 * Builds the test ids from the block and the name: for `email` in the default block, the value has
 * `user_profile.display_block.email.value`. The `div` around the pair is allowed inside a `dl`.
 */
const Fact = ({name, label, children, block = 'user_profile.display_block'}: FactProps) => (
    <div data-testid={block}>
        <dt data-testid={`${block}.${name}.label`}>{label}</dt>
        <dd data-testid={`${block}.${name}.value`}>{children}</dd>
    </div>
);

/** The custom status of the user, which they can clear in their own profile. */
function StatusFact({userId, isMe}: {userId: string; isMe: boolean}) {
    const dispatch = useDispatch();
    const status = useCustomStatus(userId);
    const hasExpiry = useSelector(isCustomStatusExpirySupported);
    // The emoji decides whether there is a status. One that has a text but no emoji is not shown.
    if (!status?.emoji) {
        return null;
    }
    // The thunk returns its error in the result, so it has to be checked here for the user to
    // learn of a failure. There is no local state to restore.
    const clear = async () => {
        const {error} = await dispatch(unsetCustomStatus());
        if (error) {
            tell('custom_status.failure_message');
        }
    };
    // The expiry needs three things: a server that supports it, a duration and an end time. If one
    // is absent, the label is just the title.
    const label = (
        <>
            <IntlText id="user.settings.general.status" />{' '}
            {hasExpiry && status.duration && status.expires_at && (
                <CustomStatusExpiry time={status.expires_at} showPrefix withinBrackets />
            )}
        </>
    );
    return (
        <Fact block="user_profile.custom_status" name="status" label={label}>
            <span className={styles.status}>
                <EmojiView emojiName={status.emoji} size={20} testID={`custom_status.emoji.${status.emoji}`} />
                <span>{status.text}</span>
                {isMe && <CustomStatusClearButton onPress={clear} />}
            </span>
        </Fact>
    );
}

/**
 * The details of a user, as far as the server allows to show them. For a bot, only its description. `isMe` adds a
 * button that clears the custom status.
 */
export function UserFacts({user, isMe}: {user: UserRecord; isMe: boolean}) {
    // These settings are strings, so the rows below compare them with `'true'`. A plain check for
    // truth would also accept `'false'` and show the names and the address.
    const {ShowFullName, ShowEmailAddress} = useSelector(getConfig);
    const isMilitaryTime = useSelector(usesMilitaryTime);
    const hasTimezones = useSelector(isTimezoneEnabled);
    const myTimezone = useSelector(getCurrentUserTimezone);
    const now = useNow(60);
    // Undefined as long as the store has no record of the bot, even if the user itself is there.
    const bot = useSelector(state => getBotAccounts(state)[user.id]);
    // Undefined while the store has no information about the user's server, and the row for the
    // organization is then left out.
    const organization = useSelector(state => state.entities.remoteCluster.info[user.remote_id ?? '']?.display_name);
    // Stays below all hooks, since React needs them in the same order in every render. A bot
    // without a stored record shows nothing at all, not an empty list.
    if (user.is_bot) {
        return (
            bot && (
                <dl className="group facts">
                    <Fact name="description" label="DESCRIPTION">
                        {bot.description}
                    </Fact>
                </dl>
            )
        );
    }

    // Leaves out the row if the value is missing or empty: a nickname of `''` makes the expression
    // `''`, which React renders as nothing. The type limits the names to plain text fields of the
    // user.
    const field = (name: 'first_name' | 'last_name' | 'email' | 'nickname' | 'position', label: MessageId) =>
        user[name] && (
            <Fact name={name} label={<IntlText id={label} />}>
                {user[name]}
            </Fact>
        );
    // False if the server has timezones switched off, which hides the local time. In the user's
    // own profile, this value only decides whether the row appears; the time itself is shown in
    // `myTimezone`.
    const timezone = hasTimezones && getUserCurrentTimezone(user.timezone);
    return (
        <dl className="group facts">
            {ShowFullName === 'true' && field('first_name', 'user.settings.general.firstName')}
            {ShowFullName === 'true' && field('last_name', 'user.settings.general.lastName')}
            {ShowEmailAddress === 'true' && field('email', 'user.settings.general.email')}
            <StatusFact userId={user.id} isMe={isMe} />
            {field('nickname', 'user.settings.general.nickname')}
            {organization && (
                <Fact name="organization" label={<IntlText id="mobile.routes.user_profile.organization" />}>
                    <span className={styles.organization}>
                        <ChannelIcon type="O" shared size={16} />
                        {organization}
                    </span>
                </Fact>
            )}
            {field('position', 'user.settings.general.position')}
            {timezone && (
                <Fact
                    block="user_profile.timezone_block"
                    name="local_time"
                    label={<IntlText id="mobile.routes.user_profile.local_time" />}
                >
                    <TimeText value={now} timezone={isMe ? myTimezone : timezone} isMilitaryTime={isMilitaryTime} />
                </Fact>
            )}
        </dl>
    );
}
