import {useTranslation} from '@/translations/useTranslation'

const suffixes: Partial<Record<Intl.LDMLPluralRule, string>> = {few: 'rd', one: 'st', two: 'nd'}

/** Formats ordinal numbers: 1st, 22nd, 13th. */
export const useOrdinalFormatter = () => {
  const {i18n} = useTranslation()
  const rules = new Intl.PluralRules([...i18n.languages], {type: 'ordinal'})
  return (number: number) => `${number}${suffixes[rules.select(number)] ?? 'th'}`
}
