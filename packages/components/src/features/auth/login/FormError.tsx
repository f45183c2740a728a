import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'

/** The one line of a form that says what went wrong. */
export function FormError({id, textKey}: {id?: string; textKey?: TextKey}) {
  const {t} = useTranslation()
  return <ZorviInputHelper error={textKey && t(textKey)} id={id} />
}
