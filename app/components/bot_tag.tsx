/*
 * Renders a `Tag` whose `id` the caller's props can't override.
 */
import {Tag, type TagProps} from './tag';

export const BotTag = (props: TagProps) => <Tag {...props} id="post_info.bot" />;
