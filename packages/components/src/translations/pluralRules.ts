/** Browsers implement Intl.PluralRules. */
export const installPluralRules = (): void => {}
