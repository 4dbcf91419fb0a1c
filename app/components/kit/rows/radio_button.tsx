/**
 * Renders one controlled radio input inside its label, so a press on the text checks it too, while
 * `checked` stays as the caller passes it.
 */
export interface RadioButtonProps {
    /** The name that all buttons of a group share. */
    name: string;
    value: string;
    label: string;
    checked?: boolean;
    disabled?: boolean;
    /**
     * Gets the button's own `value`, not the event.
     */
    onCheck?: (value: string) => void;
    testID?: string;
}

export const RadioButton = ({name, value, label, checked = false, disabled, onCheck, testID}: RadioButtonProps) => (
    <label className="row" data-testid={testID}>
        <input
            type="radio"
            className="radio"
            name={name}
            value={value}
            checked={checked}
            disabled={disabled}
            onChange={() => onCheck?.(value)}
        />
        <span className="row-text">{label}</span>
    </label>
);
