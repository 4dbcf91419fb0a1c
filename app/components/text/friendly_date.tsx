import {useNow} from '@/hooks/use_now';
import {getFriendlyDate} from '@/i18n/format_relative_date';
import {useText} from '@/i18n/use_text';

/** How long ago something happened, such as "2 mins ago" or "Yesterday". Updated every minute. */
export const FriendlyDate = ({value, className}: {value: number; className?: string}) => (
    <time className={className}>{getFriendlyDate(useText(), value, useNow(60))}</time>
);
