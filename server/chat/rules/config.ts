import type {ClientConfig} from '@/model/server';
import type {Chat} from '../chat';

/** Changes settings, feature flags and the version, and tells whoever is connected. */
export function changeConfig(chat: Chat, changes: ClientConfig): void {
    chat.db.config = {...chat.db.config, ...changes};
    chat.hub.publish('config_changed', {config: chat.db.config}, {});
}
