import {getFriendlyDate} from '@/i18n/format_relative_date';
import {useText} from '@/i18n/use_text';

/** A date relative to today, such as "Yesterday". */
export const FriendlyDate = ({value, className}: {value: number; className?: string}) => (
    <time className={className}>{getFriendlyDate(useText(), value)}</time>
);
