import type {TermsOfServiceRecord} from '@/model/users/types';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {changeConfig} from './config';

/** Publishes new terms of service, which every user has to accept. */
export function publishTerms(chat: Chat, author: UserRow, text: string): TermsOfServiceRecord {
    const terms = {id: chat.newId(), create_at: chat.now(), user_id: author.id, text};
    chat.db.terms = terms;
    changeConfig(chat, {EnableCustomTermsOfService: 'true', CustomTermsOfServiceId: terms.id});
    return terms;
}

/** Stores whether the user accepts the terms. A refusal also withdraws an earlier consent. */
export function answerTerms(chat: Chat, user: UserRow, termsId: string, isAccepted: boolean): void {
    user.terms_of_service_id = isAccepted ? termsId : '';
    user.terms_of_service_create_at = isAccepted ? chat.now() : 0;
}
