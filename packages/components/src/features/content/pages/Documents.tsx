import {useIsFocused} from '@react-navigation/native'
import {LinearGradient} from 'expo-linear-gradient'
import FileText from 'lucide-react-native/icons/file-text'
import {memo, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AddButton} from '@/features/groups/AddButton'
import {GroupTabTitle} from '@/features/groups/GroupTabTitle'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityPages} from '@/model/content/pages/documentsSlice'
import type {PageRecord} from '@/model/content/pages/pageRecord'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useCountVisits} from '@/model/groups/visits/lastVisits'
import {useNewBadging} from '@/model/groups/visits/useNewBadging'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AddTile} from '../AddTile'
import {DocumentsFirebase} from './DocumentsFirebase'

/** The group's pages. Hidden if there are none and the user can't add any. */
export function Documents() {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const communityId = useSelector(selectActiveCommunityId)
  const pages = useSelector(selectActiveCommunityPages)
  const mayWrite = useHasRolePermission({communityId, permission: 'pagesWrite'})
  const {t} = useTranslation()
  const {clearNewBadge, newContentIds} = useNewBadging({
    allContent: pages,
    communityId,
    screen: 'content',
  })
  useCountVisits('content', communityId, useIsFocused())
  useEffect(() => {
    dispatch(DocumentsFirebase.AttachListenersForCommunity(communityId))
  }, [communityId, dispatch])

  if (!mayWrite && pages.length === 0) return null
  const addPage = () => navigation.goToDeepLink(ZorviLinks.GroupSettings_Page_Add(communityId))
  return (
    <View style={styles.section}>
      <GroupTabTitle
        Button={mayWrite && <AddButton label={t('pages:addPage')} onPress={addPage} />}
        text={t('pages:label')}
      />
      {pages.map((page, index) => (
        <DocumentCard
          document={page}
          isNew={newContentIds.has(page.id ?? '')}
          key={page.id}
          onPress={clearNewBadge}
          testID={`document-card-${index + 1}`}
        />
      ))}
      {pages.length === 0 && <AddTile label={t('pages:addPage')} onPress={addPage} />}
    </View>
  )
}

type DocumentCardProps = {
  document: PageRecord
  isNew?: boolean
  onPress?: (pageId: string) => void
  testID?: string
}

export const DocumentCard = memo(
  function DocumentCard({document, isNew = false, onPress, testID}: DocumentCardProps) {
    const logger = useLoggingService()
    const navigation = useZorviNavigation()
    const communityId = useSelector(selectActiveCommunityId)
    const {t} = useTranslation()
    const {heroImageUrl, id = '', linkPreview, title} = document
    const picture = heroImageUrl || linkPreview?.imageUrl
    return (
      <ZorviCard
        onPress={() => {
          onPress?.(id)
          logger.logEvent(AnalyticsEvent.DOCUMENT_CONTENT_TAPPED, {documentId: id})
          navigation.goToDeepLink(ZorviLinks.GroupSettings_Page(communityId, id))
        }}
        testID={testID}
      >
        <View style={styles.row}>
          {picture ? (
            <ZorviImage resizeHeight={80} resizeWidth={80} style={styles.thumbnail} uri={picture} />
          ) : (
            <LinearGradient
              colors={[NewPalette.secondary.base, NewPalette.primary.base]}
              end={{x: 1, y: 1}}
              start={{x: 0, y: 0}}
              style={styles.thumbnail}
            >
              <FileText color={NewPalette.white} size={24} />
            </LinearGradient>
          )}
          <ZorviTypography numberOfLines={1} style={styles.title} variant="body1-medium">
            {title}
          </ZorviTypography>
          {isNew && <GreenBadge value={t('topics:new')} />}
        </View>
      </ZorviCard>
    )
  },
  (before, after) =>
    before.document === after.document &&
    before.isNew === after.isNew &&
    before.testID === after.testID,
)

const styles = StyleSheet.create({
  row: {alignItems: 'center', flexDirection: 'row', gap: 16, padding: StyleConstants.SPACING},
  section: {gap: StyleConstants.SPACING, paddingHorizontal: StyleConstants.SPACING},
  thumbnail: {
    alignItems: 'center',
    borderRadius: StyleConstants.ROUNDNESS,
    height: 40,
    justifyContent: 'center',
    width: 40,
  },
  title: {flex: 1},
})
