import {useRoute} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Pencil from 'lucide-react-native/icons/pencil'
import Share from 'lucide-react-native/icons/share'
import Share2 from 'lucide-react-native/icons/share-2'
import {useEffect, useState} from 'react'
import {Platform, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {AttachListenersForOnePrivateChat} from '@/model/chat/content/threadListeners'
import {ACTION_SET_CURRENT_THREAD} from '@/model/chat/threadsActions'
import {selectThreadNumUnreadMessages} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_BENEFIT} from '@/model/chat/threadTypes'
import type {BenefitRecord} from '@/model/content/benefitRecord'
import {useShortLink} from '@/model/data/shortLinks/useShortLink'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useReadInboxNotificationMutation} from '@/model/notifications/inbox/useReadInboxNotificationMutation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {BackButton} from '@/ui/layout/header/BackButton'
import {Cover, useCoverScroll} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BenefitImage} from './BenefitImage'
import {BenefitsDetailsCta, hasCallToAction} from './BenefitsDetailsCta'
import {useBenefit} from './useBenefit'
import {useCopyWithToast} from './useCopyWithToast'

const maxWidth = StyleConstants.COLUMN

export function BenefitDetailsScreen() {
  const {benefitId} = useRoute<RouteOf<'BenefitDetailsScreen'>>().params
  return (
    <View style={SharedStyles.screenContainer}>
      <BenefitDetails benefitId={benefitId} />
    </View>
  )
}

export function BenefitDetails({benefitId}: {benefitId: string}) {
  const communityId = useSelector(selectActiveCommunityId)
  const {benefit, placeholder} = useBenefit(communityId, benefitId)
  if (benefit) return <Details benefit={benefit} communityId={communityId} />
  return (
    <>
      <MobileHeader left={<BackButton />} />
      {placeholder}
    </>
  )
}

const useMarkBenefitSeen = (benefitId: string) => {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  const {mutate: markRead} = useReadInboxNotificationMutation({userId})
  useEffect(() => {
    markRead({notificationId: `benefit_${benefitId}`})
    dispatch(
      AttachListenersForOnePrivateChat({
        queryClient: client,
        threadId: benefitId,
        threadType: THREAD_TYPE_BENEFIT,
      }),
    )
  }, [benefitId, client, dispatch, markRead])
}

function Details({benefit, communityId}: {benefit: BenefitRecord; communityId: string}) {
  const {benefitId, description, discount, imageUrl, name} = benefit
  useMarkBenefitSeen(benefitId)
  const {width} = useWindowDimensions()
  const {matchXs} = useContentDimensions()
  const {t} = useTranslation()
  const [barHeight, setBarHeight] = useState(0)
  return (
    <>
      <BenefitHeader benefitId={benefitId} communityId={communityId} />
      <ZorviScrollView
        {...useCoverScroll()}
        contentContainerStyle={[styles.scroll, {paddingBottom: barHeight + 32}]}
        showsVerticalScrollIndicator={false}
      >
        <Cover>
          <BenefitImage
            borderRadius={matchXs ? 0 : 4}
            imageUrl={imageUrl}
            size={Math.min(width, matchXs ? maxWidth : maxWidth - 32)}
          />
        </Cover>
        <View style={styles.content}>
          <ZorviTypography
            role="heading"
            testID={TestId.Benefits_DetailsName}
            variant="title1-bold"
          >
            {name}
          </ZorviTypography>
          {discount?.description ? (
            <View style={styles.pill}>
              <ZorviTypography color={NewPalette.secondary.base} variant="body2-medium">
                {discount.description}
              </ZorviTypography>
            </View>
          ) : null}
          <View>
            <HorizontalSeparator />
            <BenefitActions benefitId={benefitId} communityId={communityId} />
            <HorizontalSeparator />
          </View>
          <ZorviHyperlink>
            <ZorviTypography>{description || t('benefits:descriptionEmptyState')}</ZorviTypography>
          </ZorviHyperlink>
        </View>
      </ZorviScrollView>
      <StickyBottomView
        buttonContainerStyle={styles.column}
        onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}
        visible={hasCallToAction(benefit)}
      >
        <CommunityContextProvider communityId={benefit.communityId ?? communityId}>
          <BenefitsDetailsCta benefit={benefit} />
        </CommunityContextProvider>
      </StickyBottomView>
    </>
  )
}

const photoButtonBackground = '#0005'

function BenefitHeader({benefitId, communityId}: {benefitId: string; communityId: string}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const mayWrite = useHasRolePermission({communityId, permission: 'benefitsWrite'})
  const {t} = useTranslation()
  return (
    <MobileHeader
      left={<BackButton backgroundColor={photoButtonBackground} color={NewPalette.white} />}
      right={
        mayWrite && (
          <ZorviIconButton
            Icon={Pencil}
            accessibilityLabel={t('benefits:editBenefit')}
            backgroundColor={photoButtonBackground}
            iconColor={NewPalette.white}
            onPress={() => {
              logger.logEvent(AnalyticsEvent.Benefits_EditButtonPressed, {benefitId})
              navigation.goToDeepLink(ZorviLinks.Benefits_Edit(communityId, benefitId))
            }}
          />
        )
      }
      transparent
    />
  )
}

function BenefitActions({benefitId, communityId}: {benefitId: string; communityId: string}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const copy = useCopyWithToast()
  const unread = useSelector(selectThreadNumUnreadMessages)[benefitId] ?? 0
  const link = useShortLink(
    communityId && `${ZorviLinks.Benefits_Details(communityId, benefitId)}?fdl=1`,
  )
  const {t} = useTranslation()
  return (
    <View style={styles.actions}>
      <ZorviIconButton
        Icon={Platform.OS === 'android' ? Share2 : Share}
        disabled={!link}
        label={t('shared:share')}
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Benefits_LinkCopied, {benefitId})
          void copy(link, t('shared:linkCopied'))
        }}
      />
      <View>
        <ZorviIconButton
          Icon={MessageCircle}
          label={t('shared:chat')}
          onPress={() => {
            logger.logEvent(AnalyticsEvent.Benefits_ChatButtonPressed, {benefitId})
            dispatch(ACTION_SET_CURRENT_THREAD({threadId: benefitId}))
            navigation.goToDeepLink(ZorviLinks.Benefits_Chat(communityId, benefitId))
          }}
        />
        {unread > 0 && (
          <GreenBadge containerStyle={styles.unread} size="small" value={String(unread)} />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  actions: {flexDirection: 'row', justifyContent: 'space-evenly'},
  column: {maxWidth: maxWidth},
  content: {
    gap: StyleConstants.SPACING,
    maxWidth: maxWidth,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  pill: {
    alignSelf: 'flex-start',
    borderColor: NewPalette.secondary.base,
    borderRadius: 16,
    borderWidth: 1,
    paddingHorizontal: 12,
    paddingVertical: 4,
  },
  scroll: {alignItems: 'center'},
  unread: {position: 'absolute', right: -4, top: -4},
})
