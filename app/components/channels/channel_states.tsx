import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';

const STATES = {
    isPrivate: 'channel_modal.type.private',
    isArchived: 'search_item.channelArchived',
    hasDraft: 'channel_states.draft',
    isMuted: 'channel_states.muted',
    isUnread: 'global_threads.unreads',
    hasCall: 'channel_states.call',
} satisfies Record<string, MessageId>;

type State = keyof typeof STATES;

/** Names the states of a channel that only icons and styles show, for screen readers. */
export function ChannelStates(states: Partial<Record<State, boolean>>) {
    const text = useText();
    const names = (Object.keys(STATES) as State[]).filter(state => states[state]).map(state => text(STATES[state]));
    return names.length > 0 && <span className="visually-hidden">{names.join(', ')}</span>;
}
