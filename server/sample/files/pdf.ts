/**
 * Writes a small PDF by hand: a text stream, five numbered objects, the table of their positions
 * and a trailer. Backslashes and brackets are escaped because brackets delimit strings in PDF.
 */
const escapeText = (text: string): string => text.replace(/[\\()]/g, '\\$&');

/** Creates a PDF of one page. The first line is its heading. Only Latin letters are supported. */
export function writePdf([heading = '', ...lines]: readonly string[]): Uint8Array {
    const text = [
        `BT /F1 22 Tf 56 770 Td (${escapeText(heading)}) Tj ET`,
        'BT /F1 12 Tf 18 TL 56 732 Td',
        ...lines.map(line => `(${escapeText(line)}) Tj T*`),
        'ET',
    ].join('\n');
    const objects = [
        '<< /Type /Catalog /Pages 2 0 R >>',
        '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
        '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
        `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
        '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ];
    let file = '%PDF-1.4\n';
    const offsets = objects.map((object, i) => {
        // The position counts characters but must be in bytes. Both agree because `latin1` writes
        // one byte per character. The first object starts at 9, after the header.
        const offset = file.length;
        file += `${i + 1} 0 obj\n${object}\nendobj\n`;
        return `${String(offset).padStart(10, '0')} 00000 n \n`;
    });
    // Each entry must be exactly 20 bytes long, including the space before the line break.
    const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${offsets.join('')}`;
    const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
    return Buffer.from(file + table + trailer, 'latin1');
}
