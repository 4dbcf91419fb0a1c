/**
 * Declares global constants for the type checker, which produces no code and no values.
 */
declare const __APP_VERSION__: string;
declare const __BUILD_NUMBER__: string;
declare const __BUILD__: string;
declare const __FILES__: string[];
