import {type ReactNode, useState} from 'react'
import {StyleSheet} from 'react-native'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useTranslation} from '@/translations/useTranslation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/**
 * Returns what to render instead of a form while the user's permissions load or if they lack the
 * permission, and null if the form may open. `isAllowed` is undefined while other data that decides
 * it is loading.
 */
export const usePermissionGate = (
  communityId: string,
  isAllowed: boolean | undefined,
): ReactNode => {
  const {data, isFetching} = useCommunityStateQuery({communityId})
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const arePermissionsLoaded = communityId === '' || data !== undefined
  // Offline, the form opens and the back end checks the permission when saving. An open form stays
  // open, to keep what the user has entered.
  if (!isOpen && (isAllowed || (!arePermissionsLoaded && !isFetching))) setIsOpen(true)
  if (isOpen) return null
  return arePermissionsLoaded && isAllowed === false ? (
    <ZorviTypography align="center" style={styles.note}>
      {t('shared:notPermitted')}
    </ZorviTypography>
  ) : (
    <LoadingScreen />
  )
}

const styles = StyleSheet.create({note: {padding: 2 * StyleConstants.SPACING}})
