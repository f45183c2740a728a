import {type DrawerContentComponentProps, useDrawerStatus} from '@react-navigation/drawer'
import {useQueryClient} from '@tanstack/react-query'
import {type ComponentRef, memo, useEffect, useRef, useState} from 'react'
import {BackHandler, Platform, ScrollView, StyleSheet} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useClearPrivateInfoOfLeftGroups} from '@/model/account/privateInfo/useClearPrivateInfoOfLeftGroups'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectActiveUserCommunityIds,
  selectProspectiveCommunityIds,
} from '@/model/auth/settings/userSettingsSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {useGroupChangedEffect} from '@/model/groups/useGroupChangedEffect'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {NewPalette} from '@/ui/look/palette'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {CommunitySwitcher} from './CommunitySwitcher'
import {useRemovedFromGroupNotice} from './useRemovedFromGroupNotice'

/** The drawer is the last stop before the app is left. */
const useExitFromDrawer = (isOpen: boolean) => {
  // One drawing late: of two who want the back button, the later one gets it, and the library
  // registers its own when the drawer opens.
  const [wasOpen, setIsOpenSince] = useState(false)
  // oxlint-disable-next-line react/set-state-in-effect -- one drawing late on purpose
  useEffect(() => setIsOpenSince(isOpen), [isOpen])
  useHardwareBack(isOpen && wasOpen, () => BackHandler.exitApp())
}

/** The first screen comes first; the drawer's list is drawn soon after, before anybody swipes. */
const useShouldRenderList = (isOpen: boolean) => {
  const [isLater, setIsLater] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLater(true), 500)
    return () => clearTimeout(timer)
  }, [])
  return isOpen || isLater
}

/** In a browser the closed drawer still lies beside the page, where the keyboard would find it. */
const useIsHiddenOnWeb = (isOpen: boolean) => {
  const [isAway, setIsAway] = useState(!isOpen)
  if (isOpen && isAway) setIsAway(false)
  useEffect(() => {
    if (isOpen) return undefined
    const timer = setTimeout(() => setIsAway(true), 500)
    return () => clearTimeout(timer)
  }, [isOpen])
  return isAway && Platform.OS === 'web'
}

/** The drawer marks the one of these that is open. */
export const DrawerAreas = ['DiscoveryStack', 'ReferZorviStack', 'Home'] as const

type DrawerProps = Pick<DrawerContentComponentProps, 'navigation'> & {
  openArea?: (typeof DrawerAreas)[number]
}

/** Drawn again when another area opens, not by each way that somebody goes inside of one. */
export const Drawer = memo(function Drawer({navigation, openArea}: DrawerProps) {
  const dispatch = useAppDispatch()
  const isOpen = useDrawerStatus() === 'open'
  const list = useRef<ComponentRef<typeof ScrollView>>(null)
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {t} = useTranslation()
  const {bottom, top} = useSafeAreaInsets()
  const joinedIds = useSelector(selectActiveUserCommunityIds)
  const prospectiveIds = useSelector(selectProspectiveCommunityIds)
  const isAway = useIsHiddenOnWeb(isOpen)
  const shouldRenderList = useShouldRenderList(isOpen)
  useExitFromDrawer(isOpen)
  useClearPrivateInfoOfLeftGroups()
  useGroupChangedEffect()
  useRemovedFromGroupNotice(openArea === 'Home')

  useEffect(() => {
    if (isOpen) logger.logEvent(AnalyticsEvent.DRAWER_OPEN)
  }, [isOpen, logger])

  useEffect(() => {
    if (!isOpen) return
    for (const communityId of [...joinedIds, ...prospectiveIds]) {
      dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(communityId, queryClient))
    }
  }, [dispatch, isOpen, joinedIds, prospectiveIds, queryClient])

  const handleChangeGroup = (communityId: string) => {
    dispatch(ActiveCommunityChanged(communityId))
    setTimeout(() => navigation.reset({index: 0, routes: [{name: 'Home'}]}), 100)
  }

  const handleItemPress = () => {
    setTimeout(() => navigation.closeDrawer(), 200)
    setTimeout(() => list.current?.scrollTo({animated: false, y: 0}), 1000)
  }

  return (
    <FocusTrap
      isOpen={isOpen}
      label={t('groupDiscovery:groups')}
      onEscape={() => navigation.closeDrawer()}
      style={[styles.drawer, isAway && styles.away]}
    >
      <ScrollView contentContainerStyle={{paddingBottom: bottom, paddingTop: top}} ref={list}>
        {shouldRenderList && (
          <CommunitySwitcher
            isDiscoverGroupsActive={openArea === 'DiscoveryStack'}
            isGroupActive={openArea === 'Home'}
            isOpen={isOpen}
            isReferGroupActive={openArea === 'ReferZorviStack'}
            onChangeGroup={handleChangeGroup}
            onItemPress={handleItemPress}
          />
        )}
      </ScrollView>
    </FocusTrap>
  )
})

const styles = StyleSheet.create({
  away: {display: 'none'},
  drawer: {backgroundColor: NewPalette.bg, flex: 1},
})
