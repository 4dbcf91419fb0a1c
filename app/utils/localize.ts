type Translator = (id: string, defaultText: string) => string;

let translate: Translator | undefined;

/** Sets the function by which `localizeMessage` translates. */
export function setLocalizeFunction(translator: Translator): void {
    translate = translator;
}

/** Translates a text outside of React components. Returns the default text until `setLocalizeFunction` is called. */
export const localizeMessage: Translator = (id, defaultText) => translate?.(id, defaultText) ?? defaultText;
