/*
 * Renders a row's content and a switch inside one label, so a press on the text flips the switch
 * too.
 */
import {RowContent, type RowText} from './row';

interface Props extends Omit<RowText, 'value'> {
    checked: boolean;
    onChange: (checked: boolean) => void;
    disabled?: boolean;
    /**
     * With `x`, the label gets `x` and the switch `x.switch.true` or `x.switch.false`, depending
     * on `checked`.
     */
    testID?: string;
}

export const SwitchRow = ({checked, onChange, disabled, testID, trailing, ...text}: Props) => (
    <label className="row" data-testid={testID}>
        <RowContent {...text} trailing={trailing} />
        <input
            type="checkbox"
            role="switch"
            className="switch"
            checked={checked}
            aria-checked={checked}
            disabled={disabled}
            data-testid={testID && `${testID}.switch.${checked}`}
            onChange={event => onChange(event.target.checked)}
        />
    </label>
);
