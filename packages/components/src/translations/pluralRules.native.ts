/** Hermes doesn't implement Intl.PluralRules. */
export const installPluralRules = (): void => {
  require('intl-pluralrules')
}
