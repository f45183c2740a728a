/** Browsers know the plural rules of all languages. */
export const installPluralRules = (): void => {}
