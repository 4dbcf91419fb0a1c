import type {ReactNode} from 'react';

interface Props {
    id?: string;
    description?: ReactNode;
    error?: ReactNode;
}

/** The hint and the error message below a field. */
export const FieldNotes = ({id, description, error}: Props) =>
    description || error ? (
        <div id={id}>
            {description && <div className="field-note">{description}</div>}
            {error && <div className="field-note field-error">{error}</div>}
        </div>
    ) : null;
