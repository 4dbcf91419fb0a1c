/*
 * Renders a tag whose `id` is fixed, as it follows the spread props.
 */
import {Tag, type TagProps} from './tag';

export const GuestTag = (props: TagProps) => <Tag {...props} id="post_info.guest" />;
