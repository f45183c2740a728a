/** Converts full-width characters, which Japanese keyboards produce, and capitals. */
export const normalizeEmail = (text: string) => text.normalize('NFKC').toLowerCase()
