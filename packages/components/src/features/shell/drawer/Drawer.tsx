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
import {navigateWith} from '@/model/navigation/navigateWith'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {FocusTrap} from '@/ui/focus/FocusTrap'
import {hasUnsavedForm} from '@/ui/forms/unsavedForms'
import {NewPalette} from '@/ui/look/palette'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {CommunitySwitcher} from './CommunitySwitcher'
import {useRemovedFromGroupNotice} from './useRemovedFromGroupNotice'

/** While the drawer is open, Android's back button leaves the app. */
const useExitFromDrawer = (isOpen: boolean) => {
  // Registers one render later: the last registered handler gets the event, and React Navigation
  // registers its own when the drawer opens.
  const [wasOpen, setWasOpen] = useState(false)
  // oxlint-disable-next-line react/set-state-in-effect -- one render late on purpose
  useEffect(() => setWasOpen(isOpen), [isOpen])
  useHardwareBack(isOpen && wasOpen, () => BackHandler.exitApp())
}

/**
 * Renders the drawer's list shortly after the first screen, before the user can open the drawer.
 */
const useShouldRenderList = (isOpen: boolean) => {
  const [isLater, setIsLater] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLater(true), 500)
    return () => clearTimeout(timer)
  }, [])
  return isOpen || isLater
}

/**
 * In browsers, the closed drawer could still be reached by keyboard. It is hidden after its closing
 * animation.
 */
const useIsHiddenOnWeb = (isOpen: boolean) => {
  const [isHidden, setIsHidden] = useState(!isOpen)
  if (isOpen && isHidden) setIsHidden(false)
  useEffect(() => {
    if (isOpen) return undefined
    const timer = setTimeout(() => setIsHidden(true), 500)
    return () => clearTimeout(timer)
  }, [isOpen])
  return isHidden && Platform.OS === 'web'
}

/** The areas that the drawer can highlight as open. */
export const DrawerAreas = ['DiscoveryStack', 'ReferZorviStack', 'Home'] as const

type DrawerProps = Pick<DrawerContentComponentProps, 'navigation'> & {
  openArea?: (typeof DrawerAreas)[number]
}

/**
 * Memoized, so that it re-renders when another area opens, but not on each navigation inside one.
 */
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
  const isHidden = useIsHiddenOnWeb(isOpen)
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
    const activate = () => void dispatch(ActiveCommunityChanged(communityId))
    const openHome = () => navigation.reset({index: 0, routes: [{name: 'Home'}]})
    if (hasUnsavedForm()) return navigateWith(activate, openHome)
    activate()
    setTimeout(openHome, 100)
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
      style={[styles.drawer, isHidden && styles.hidden]}
    >
      <ScrollView contentContainerStyle={{paddingBottom: bottom, paddingTop: top}} ref={list}>
        {shouldRenderList && (
          <CommunitySwitcher
            isDiscoverGroupsActive={openArea === 'DiscoveryStack'}
            isGroupActive={openArea === 'Home'}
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
  hidden: {display: 'none'},
  drawer: {backgroundColor: NewPalette.bg, flex: 1},
})
