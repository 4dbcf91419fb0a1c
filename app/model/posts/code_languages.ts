/** Tags that become the name of the language with a capital letter. */
const CAPITALIZED = [
    'bash',
    'clojure',
    'd',
    'dart',
    'delphi',
    'diff',
    'django',
    'dockerfile',
    'elixir',
    'erlang',
    'fortran',
    'go',
    'groovy',
    'handlebars',
    'haskell',
    'haxe',
    'java',
    'julia',
    'kotlin',
    'less',
    'lisp',
    'lua',
    'makefile',
    'markdown',
    'matlab',
    'perl',
    'puppet',
    'python',
    'r',
    'ruby',
    'rust',
    'scala',
    'scheme',
    'smalltalk',
    'swift',
    'verilog',
];

const names = new Map([
    ...CAPITALIZED.map((tag): [string, string] => [tag, tag.charAt(0).toUpperCase() + tag.slice(1)]),
    ['actionscript', 'ActionScript'],
    ['applescript', 'AppleScript'],
    ['coffeescript', 'CoffeeScript'],
    ['cpp', 'C++'],
    ['cs', 'C#'],
    ['css', 'CSS'],
    ['fsharp', 'F#'],
    ['gcode', 'G-code'],
    ['html', 'HTML'],
    ['javascript', 'JavaScript'],
    ['json', 'JSON'],
    ['latex', 'LaTeX'],
    ['objectivec', 'Objective-C'],
    ['ocaml', 'OCaml'],
    ['php', 'PHP'],
    ['powershell', 'PowerShell'],
    ['scss', 'SCSS'],
    ['sql', 'SQL'],
    ['tex', 'TeX'],
    ['vbnet', 'VB.NET'],
    ['vbscript', 'VBScript'],
    ['xml', 'XML'],
    ['yaml', 'YAML'],
]);

/** The name of a code block's language, or an empty text if the tag has none. Aliases such as "js" have none. */
export const getDisplayNameForLanguage = (tag: string): string => names.get(tag.toLowerCase()) ?? '';

/** Other tags that users write behind "```". All other words there belong to the code. */
const UNNAMED_LANGUAGES = new Set(
    (
        '.env apache asciidoc asm awk bat batch c c# c++ cc cfg clj cmake cmd conf config console csharp csv cypher ' +
        'docker dot dotenv ejs elisp elm env erb ex f# fish fs gherkin glsl golang gql gradle graphql h haml hbs ' +
        'hcl hpp hs htm http ini jinja jinja2 js json5 jsonc jsonl jsx kql kt log make makefile math md mdx mermaid ' +
        'ml mysql nginx nim nix none objc objective-c pascal patch pgsql plain plaintext plantuml plsql postgres ' +
        'postgresql prisma properties proto protobuf ps1 pug pwsh py python3 rb regex rs rst sass sh shell ' +
        'shell-session solidity svelte svg tcl terraform text tf toml ts tsql tsx twig txt typescript vb vba vhdl ' +
        'vim vue wasm xhtml xsl yml zig zsh'
    ).split(' '),
);

/** Whether the tag belongs to a language that has no display name. */
export const isUnnamedLanguage = (tag: string): boolean => UNNAMED_LANGUAGES.has(tag.toLowerCase());
