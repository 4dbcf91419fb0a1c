/** What the parser is reading. Where a text breaks off, it tells what the user is about to type. */
export const ParseState = {
    Start: 'Start',
    Command: 'Command',
    EndCommand: 'EndCommand',
    CommandSeparator: 'CommandSeparator',
    StartParameter: 'StartParameter',
    ParameterSeparator: 'ParameterSeparator',
    /** After one "-". */
    Flag1: 'Flag1',
    Flag: 'Flag',
    FlagValueSeparator: 'FlagValueSeparator',
    StartValue: 'StartValue',
    NonspaceValue: 'NonspaceValue',
    QuotedValue: 'QuotedValue',
    TickValue: 'TickValue',
    EndValue: 'EndValue',
    EndQuotedValue: 'EndQuotedValue',
    EndTickedValue: 'EndTickedValue',
    Error: 'Error',
    /** The rest of the line, which goes into one field. */
    Rest: 'Rest',
} as const;

export type ParseState = (typeof ParseState)[keyof typeof ParseState];
