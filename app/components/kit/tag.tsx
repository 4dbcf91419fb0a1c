/*
 * Renders a translated label, or nothing if `show` is false. The bot and guest variants only fix
 * the message.
 */
import {IntlText} from '@/components/text/intl_text';
import type {MessageId} from '@/i18n/messages';
import {concatStyles} from '@/styles/class_names';

export interface TagProps {
    show?: boolean;
    className?: string;
    testID?: string;
}

/** A small label after a name, such as "BOT". */
export const Tag = ({id, show = true, className, testID}: TagProps & {id: MessageId}) =>
    show && <IntlText id={id} className={concatStyles('tag', className)} testID={testID} />;

/**
 * `id` follows the spread, so the passed props can't override it.
 */
export const BotTag = (props: TagProps) => <Tag {...props} id="post_info.bot" />;

export const GuestTag = (props: TagProps) => <Tag {...props} id="post_info.guest" />;
