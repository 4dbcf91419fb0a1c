/*
 * Draws the picker in which the user chooses the channel for a share. Three store selectors supply
 * sorted arrays, `sections` filters them by the typed term, and the list draws a row for what
 * remains. The term is the only state kept here: a press hands the channel straight to the caller,
 * and the check mark follows `currentChannelId` from the props.
 */
import {useMemo, useState} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row, SectionHeader} from '@/components/kit/rows/row';
import {CustomList, SECTIONLIST} from '@/components/list/custom_list';
import {ListSearch} from '@/components/list/list_search';
import {NoSearchResults} from '@/components/list/no_search_results';
import {IntlText} from '@/components/text/intl_text';
import type {ChannelRecord, ChannelType, ChannelView} from '@/model/channels/types';
import {useSelector} from '@/store/react';
import {getDistinctMembers} from '@/store/selectors/channels/namesakes';
import {getUser} from '@/store/selectors/users/users';
import {foldName} from '@/utils/fold_case';
import type {ShareRoutes} from '../share_stack';
import {PickerBar} from './picker_bar';
import {
    getExtensionSortedDirectChannels,
    getExtensionSortedPrivateChannels,
    getExtensionSortedPublicChannels,
} from './team_channels';

/**
 * Makes a component, not an element. It is called at module level, because a component type
 * created during rendering would be new each time, and React would remount the icon.
 */
const glyph = (name: GlyphName) => () => <OrvicIcon name={name} />;

const DirectChannel = glyph('account-outline');
const GroupChannel = glyph('account-multiple-outline');
const PrivateChannel = glyph('lock');
const PublicChannel = glyph('globe');

const TYPE_GLYPHS: Record<ChannelType, () => React.ReactNode> = {
    D: DirectChannel,
    G: GroupChannel,
    O: PublicChannel,
    P: PrivateChannel,
};

interface ItemProps {
    channel: ChannelView;
    selected: boolean;
    onSelect: (channel: ChannelRecord) => void;
}

function ShareChannelItem({channel, selected, onSelect}: ItemProps) {
    // The record covers the four declared types, so the fallback matters only if the data holds
    // another one at run time.
    const TypeGlyph = TYPE_GLYPHS[channel.type] ?? PublicChannel;
    const username = useSelector(state => getUser(state, channel.teammate_id ?? '')?.username);
    const distinctMembers = useSelector(state => getDistinctMembers(state, channel.id));
    return (
        <Row
            leading={<TypeGlyph />}
            title={<span data-testid="share_extension.channel_item.display_name">{channel.display_name}</span>}
            description={distinctMembers}
            value={username && username !== channel.display_name ? `@${username}` : undefined}
            trailing={selected && <OrvicIcon name="check" />}
            aria-current={selected}
            onPress={() => onSelect(channel)}
        />
    );
}

/**
 * Lists the user's channels in the team, and the direct and group channels of the sidebar, with a search field.
 * `onSelectChannel` has to close the picker.
 */
export function ShareChannelsScreen(props: ShareRoutes['Channels']) {
    const {title, currentChannelId, teamId, onSelectChannel} = props;
    const [term, setTerm] = useState('');
    const publicChannels = useSelector(state => getExtensionSortedPublicChannels(state, teamId));
    const privateChannels = useSelector(state => getExtensionSortedPrivateChannels(state, teamId));
    const conversations = useSelector(getExtensionSortedDirectChannels);
    const sections = useMemo(() => {
        const wanted = foldName(term.trim());
        // Matches anywhere in the display name, with both sides folded alike. The username beside
        // it isn't searched.
        const isFound = ({display_name}: ChannelRecord) => foldName(display_name).includes(wanted);
        // Each key is both the section's id and the text id of its header. The order of the keys
        // is the order of the sections.
        const all = {
            'sidebar.channels': publicChannels,
            'sidebar.pg': privateChannels,
            'sidebar.direct': conversations,
        };
        // Filtering keeps the selectors' order. A section without a match is dropped, so that no
        // header stands alone: a term that fits two public channels and one conversation leaves
        // two sections.
        return Object.entries(all)
            .map(([id, channels]) => ({id, data: channels.filter(isFound)}))
            .filter(({data}) => data.length > 0);
    }, [term, publicChannels, privateChannels, conversations]);
    return (
        <>
            <PickerBar title={title} />
            <ListSearch value={term} onChange={setTerm} testID="share_extension.channel_list.search_bar" />
            <CustomList<ChannelView>
                listType={SECTIONLIST}
                hasStickyHeaders
                data={sections}
                searchTerm={term}
                shouldRenderSeparator={false}
                noResults={<NoSearchResults />}
                renderHeader={id => (
                    <SectionHeader>
                        <IntlText id={id as 'sidebar.channels'} />
                    </SectionHeader>
                )}
                renderItem={({id, item}) => (
                    <ShareChannelItem channel={item} selected={id === currentChannelId} onSelect={onSelectChannel} />
                )}
                testID="share_extension.channel_list.screen"
            />
        </>
    );
}
