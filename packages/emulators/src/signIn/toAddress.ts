/** Japanese keyboards write wide letters, and all of them capitals: it is one mailbox. */
export const toAddress = (text: string) => text.normalize('NFKC').toLowerCase()
