/** The phones' script engine comes without plural rules. */
export const installPluralRules = (): void => {
  require('intl-pluralrules')
}
