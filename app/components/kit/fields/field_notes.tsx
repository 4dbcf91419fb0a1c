import type {ReactNode} from 'react';

interface Props {
    id?: string;
    /** What helps to fill the field in. */
    description?: ReactNode;
    /** What is wrong, and what to do. */
    error?: ReactNode;
}

/** The words under a field. */
export const FieldNotes = ({id, description, error}: Props) =>
    description || error ? (
        <div id={id}>
            {description && <div className="field-note">{description}</div>}
            {error && (
                <div className="field-note" role="alert">
                    {error}
                </div>
            )}
        </div>
    ) : null;
