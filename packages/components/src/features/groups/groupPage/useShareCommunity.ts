import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {DefaultPictures} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useDynamicLinksService} from '@/model/data/shortLinks/DynamicLinksService'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {openShareSheet} from '@/model/invites/shareSheet'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

/** Opens the share sheet with a link to the group's page. */
export const useShareCommunity = (communityId: string, profile: CommunityProfileRecord | null) => {
  const dispatch = useAppDispatch()
  const dynamicLinks = useDynamicLinksService()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const zorviConfig = useZorviConfig()

  return async () => {
    try {
      const link = dynamicLinks.generateShortLink(
        {
          path: `${ZorviLinks.GroupPage(communityId)}?fdl=1`,
          requireApp: false,
          social: {
            description: profile?.description || t('newGroup:buildYourCommunityOnZorvi'),
            imageUrl: profile?.heroImageUrl || DefaultPictures.group,
            title: profile?.communityName
              ? t('groupAppearance:shareTitle', {communityName: profile.communityName})
              : t('groupAppearance:shareTitleUnnamed'),
          },
          zorviConfig,
        },
        logger,
      )
      const {activity, outcome} = await openShareSheet(link)
      if (outcome === 'copied')
        showSnackbar({autoDismissTimeoutMs: 3000, text: t('shared:linkCopied')})
      if (outcome !== 'shared') return
      logger.logEvent(AnalyticsEvent.COMMUNITY_SHARE_LINK, {activity})
      void dispatch(IncrementUserInteraction(AnalyticsEvent.COMMUNITY_SHARE_LINK))
    } catch {
      showSnackbar({
        header: t('shared:genericErrorShort'),
        Icon: CircleAlert,
        text: t('shared:contactToSupport'),
        variant: 'danger',
      })
    }
  }
}
