import {type ReactNode, useState} from 'react'
import {StyleSheet} from 'react-native'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useTranslation} from '@/translations/useTranslation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/**
 * What stands in place of a form for those who may not fill it in, so that they learn it before they
 * type; null for everybody else. `isAllowed` follows from what the person may do in the group; it is
 * undefined as long as something else is missing to tell.
 */
export const usePermissionGate = (
  communityId: string,
  isAllowed: boolean | undefined,
): ReactNode => {
  const {data, isFetching} = useCommunityStateQuery({communityId})
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const areRightsKnown = communityId === '' || data !== undefined
  // Where nobody can be asked, the back end decides later. Whoever has begun keeps what they typed.
  if (!isOpen && (isAllowed || (!areRightsKnown && !isFetching))) setIsOpen(true)
  if (isOpen) return null
  return areRightsKnown && isAllowed === false ? (
    <ZorviTypography align="center" style={styles.note}>
      {t('shared:notPermitted')}
    </ZorviTypography>
  ) : (
    <LoadingScreen />
  )
}

const styles = StyleSheet.create({note: {padding: 2 * StyleConstants.SPACING}})
