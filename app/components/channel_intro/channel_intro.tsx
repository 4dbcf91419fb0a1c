/*
 * Renders the text that stands at the start of a channel. `ChannelIntro` looks the channel up and
 * picks one of two components: direct and group channels list their members, and the others show a
 * name, creator and date. Both read users from the store and ask for missing ones in the
 * background, so they render first with what is there and again when more arrives.
 */
import {useEffect, useState} from 'react';
import {groupMembers, missingProfiles} from '@/actions/users/profiles';
import {BotTag, GuestTag} from '@/components/kit/tag';
import {DateText} from '@/components/text/date_text';
import {IntlText} from '@/components/text/intl_text';
import {ProfilePicture} from '@/components/users/profile_picture';
import {useBackgroundLoad} from '@/hooks/use_load';
import {isDefault, isDirectChannel, isGroupChannel, isPrivateChannel} from '@/model/channels/channels';
import type {ChannelView} from '@/model/channels/types';
import {isGuestUser} from '@/model/roles/roles';
import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {openProfile} from '@/navigation/open/open_profile';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {useSelector} from '@/store/react';
import {getChannelMembersForDm} from '@/store/selectors/channels/channel_browsing';
import {getChannel} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import {makeGetProfilesInChannel} from '@/store/selectors/users/profiles';
import {getUser} from '@/store/selectors/users/users';
import styles from './channel_intro.module.css';

/**
 * The people to show, without the current user in a group channel. Both selectors run whatever the
 * type is, because hooks can't be called conditionally, and the result is chosen at the end.
 */
function useMembers(channel: ChannelView): UserRecord[] {
    // `useState` calls the factory once per mounted component and keeps the selector it returns.
    // Calling the factory during render would make a new selector each time, and whatever it
    // remembers would be lost.
    const [getProfiles] = useState(makeGetProfilesInChannel);
    const myId = useSelector(getCurrentUserId);
    const teammates = useSelector(state => getChannelMembersForDm(state, channel));
    const members = useSelector(state => getProfiles(state, channel.id));
    return isDirectChannel(channel) ? teammates : members.filter(({id}) => id !== myId);
}

/** The intro of a direct or group channel, with its members. */
function Conversation({channel}: {channel: ChannelView}) {
    // May be empty or incomplete on the first render, until the load below has filled the store.
    const members = useMembers(channel);
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    // The sidebar may not have loaded all of them, as for a group message that was started on another device.
    useBackgroundLoad(isGroupChannel(channel) ? groupMembers(channel.id) : undefined);
    const [first] = members;
    // Without the teammate, a direct channel has neither a picture nor a name to show. A group
    // channel goes on with an empty list, as its closing text names nobody.
    if (!first && isDirectChannel(channel)) {
        return null;
    }
    // `||` rather than `??`, so that an empty display name also falls back to the username.
    const getName = (user: UserRecord) => displayUsername(user, nameDisplay) || user.username;
    // Members appear twice, as pictures and as names, and both open the profile. A comma follows
    // each name but the last, so three members get two commas.
    return (
        <>
            <div className={styles.people}>
                {members.map(({id, username}) => (
                    <button
                        key={id}
                        type="button"
                        className={styles.person}
                        aria-label={username}
                        onClick={() => openProfile(id)}
                    >
                        <ProfilePicture userId={id} size={64} />
                    </button>
                ))}
            </div>
            <p className={styles.names}>
                {members.map((member, index) => (
                    <button
                        key={member.id}
                        type="button"
                        className={styles.name}
                        onClick={() => openProfile(member.id)}
                    >
                        {getName(member)}
                        <BotTag show={member.is_bot === true} />
                        <GuestTag show={isGuestUser(member)} />
                        {index < members.length - 1 && ', '}
                    </button>
                ))}
            </p>
            <p>
                {isGroupChannel(channel) ? (
                    <IntlText id="intro_messages.group_message" />
                ) : (
                    <IntlText id="mobile.intro_messages.DM" values={{teammate: first && getName(first)}} />
                )}
            </p>
        </>
    );
}

/** The intro of a public or private channel, with its creator. */
function TeamChannel({channel}: {channel: ChannelView}) {
    // Renamed because the texts below expect a value called `name`.
    const {display_name: name, create_at, creator_id} = channel;
    const nameDisplay = useSelector(getTeammateNameDisplaySetting);
    // Undefined while the creator's profile is not in the store. The load below adds it, and the
    // text then changes from the one without a creator to the one with.
    const creator = useSelector(state => getUser(state, creator_id));
    // A channel without a creator id has nobody to look up, so nothing is requested.
    useBackgroundLoad(creator_id ? missingProfiles([creator_id]) : undefined);
    // The date is an element, not a string, which lets the translated sentence decide where it
    // stands.
    const values = {
        name,
        creator: displayUsername(creator, nameDisplay),
        date: <DateText value={create_at} format="LL" />,
    };
    const isPrivate = isPrivateChannel(channel);
    // Used for public channels alone, since private ones have a text of their own. The default
    // channel shows neither, but a welcome.
    const creatorText = creator ? 'intro_messages.creator' : 'intro_messages.noCreator';
    return (
        <>
            <IntlText as="h2" id="intro_messages.beginning" values={{name}} />
            {isDefault(channel) ? (
                <>
                    <IntlText as="p" id="mobile.intro_messages.default_welcome" values={{name}} />
                    <IntlText as="p" id="mobile.intro_messages.default_message" />
                </>
            ) : (
                <p>
                    <IntlText id={isPrivate ? 'intro_messages.creatorPrivate' : creatorText} values={values} />
                    <IntlText id={isPrivate ? 'intro_messages.onlyInvited' : 'intro_messages.anyMember'} />
                </p>
            )}
        </>
    );
}

interface Props {
    channelId: string;
    /** Whether the channel has no posts. */
    emptyChannel: boolean;
}

/**
 * The introduction above the oldest post of a channel. For an `emptyChannel`, it also ends the measurement of the
 * channel's render time.
 */
export function ChannelIntro({channelId, emptyChannel}: Props) {
    const channel = useSelector(state => getChannel(state, channelId));
    // Stands before the early return, because React needs the same hooks in the same order on each
    // render. A channel with posts is left out here, so its measurement is not ended by the intro.
    useEffect(() => {
        if (emptyChannel) {
            PerfMarkerRecorder.end([PERF_MARKERS.CHANNEL_RENDER]);
        }
    }, [emptyChannel]);
    if (!channel) {
        return null;
    }
    // They are separate components because they call different hooks. If the type changes between
    // the two kinds, React unmounts one and mounts the other instead of mixing their hook state.
    const Intro = isDirectChannel(channel) || isGroupChannel(channel) ? Conversation : TeamChannel;
    return (
        <section className={styles.intro} data-testid="channel_intro">
            <Intro channel={channel} />
        </section>
    );
}
