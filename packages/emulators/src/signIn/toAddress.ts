/** Japanese keyboards write wide letters, and all of them capitals: it is one mailbox. */
export const normalizeEmail = (text: string) => text.normalize('NFKC').toLowerCase()
