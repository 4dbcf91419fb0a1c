import type {ClientConfig} from '@/model/server';
import type {Chat} from '../chat';

/** Changes settings, feature flags or the version, and sends the new configuration to all clients. */
export function changeConfig(chat: Chat, changes: ClientConfig): void {
    chat.db.config = {...chat.db.config, ...changes};
    chat.hub.publish('config_changed', {config: chat.db.config}, {});
}
