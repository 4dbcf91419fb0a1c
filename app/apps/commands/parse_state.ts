/** The states of the command parser. The last one tells which part of an unfinished command the user is typing. */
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
    /** The rest of the line is the value of one field. */
    Rest: 'Rest',
} as const;

export type ParseState = (typeof ParseState)[keyof typeof ParseState];
