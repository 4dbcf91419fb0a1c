/** The keyboard for a text with the cursor at a place. Android's keep their corrections out of code by themselves. */
export const switchKeyboardForCodeBlocks = (_text: string, _cursorPosition: number): 'default' => 'default';
