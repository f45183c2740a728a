import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'

/** A form's error message. */
export function FormError({id, textKey}: {id?: string; textKey?: TextKey}) {
  const {t} = useTranslation()
  return <ZorviInputHelper error={textKey && t(textKey)} id={id} />
}
