import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {PayoutNote} from './CapabilityNote'

/** Shown if the account's details couldn't be read. */
export function SyncErrorNote() {
  const {t} = useTranslation()
  return (
    <PayoutNote
      Icon={CircleAlert}
      color={NewPalette.error.base}
      text={t('payments:unableToSync')}
    />
  )
}
