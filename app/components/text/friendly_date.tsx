import {getFriendlyDate} from '@/i18n/format_relative_date';
import {useText} from '@/i18n/use_text';

/** How long ago something happened, such as "2 mins ago" or "Yesterday". */
export const FriendlyDate = ({value, className}: {value: number; className?: string}) => (
    <time className={className}>{getFriendlyDate(useText(), value)}</time>
);
