type Translator = (id: string, defaultText: string) => string;

let translate: Translator | undefined;

export function setLocalizeFunction(translator: Translator): void {
    translate = translator;
}

/** A text for code that has no translator at hand. */
export const localizeMessage: Translator = (id, defaultText) => translate?.(id, defaultText) ?? defaultText;
