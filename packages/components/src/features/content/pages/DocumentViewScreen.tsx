import {useRoute} from '@react-navigation/native'
import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  type DocumentsRootState,
  selectIsPageMissing,
  selectOnePage,
} from '@/model/content/pages/documentsSlice'
import type {PageRecord} from '@/model/content/pages/pageRecord'
import type {RouteOf} from '@/model/navigation/screenTable'
import {formatOrdinalDay} from '@/model/payments/dayTexts'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {BackButton} from '@/ui/layout/header/BackButton'
import {Cover, useCoverScroll} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DocumentsFirebase} from './DocumentsFirebase'
import {DocumentThreeDotMenu} from './DocumentThreeDotMenu'
import {LinkPreviewCard} from './LinkPreviewCard'

const photoButtonBackground = '#0003'

export function DocumentViewScreen() {
  const dispatch = useAppDispatch()
  const {pageId} = useRoute<RouteOf<'DocumentViewScreen'>>().params
  const storedPage = useSelector((state: DocumentsRootState) => selectOnePage(state, pageId))
  // Keeps showing a page that the user deletes until the screen has closed.
  const [deletedPage, setDeletedPage] = useState<PageRecord | null>(null)
  const page = storedPage ?? deletedPage
  const isMissing = useSelector((state: DocumentsRootState) => selectIsPageMissing(state, pageId))
  const {t} = useTranslation()
  useEffect(() => {
    dispatch(DocumentsFirebase.attachOneDocumentListener(pageId))
  }, [dispatch, pageId])

  if (!page) {
    return (
      <TitledScreen title={isMissing ? '' : `${t('shared:loading')}...`}>
        {isMissing ? <DeletedNote /> : <LoadingScreen />}
      </TitledScreen>
    )
  }
  const Page = page.heroImageUrl ? PageWithPhoto : PlainPage
  return <Page onDelete={setDeletedPage} page={page} />
}

type PageProps = {onDelete: (page: PageRecord | null) => void; page: PageRecord}

function PageWithPhoto({onDelete, page}: PageProps) {
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton backgroundColor={photoButtonBackground} color={NewPalette.white} />}
        right={
          <DocumentThreeDotMenu
            backgroundColor={photoButtonBackground}
            color={NewPalette.white}
            onDelete={onDelete}
            page={page}
          />
        }
        transparent
      />
      <DropShadowScrollView {...useCoverScroll()}>
        <ZorviContainer maxWidth={StyleConstants.COLUMN}>
          <Cover>
            <ZorviImage
              aspectRatio={1}
              resizeHeight={1000}
              resizeWidth={1000}
              style={styles.photo}
              uri={page.heroImageUrl}
            />
          </Cover>
          <DocumentComponent page={page} />
        </ZorviContainer>
      </DropShadowScrollView>
    </View>
  )
}

function PlainPage({onDelete, page}: PageProps) {
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton />}
        maxWidth={StyleConstants.COLUMN}
        right={<DocumentThreeDotMenu onDelete={onDelete} page={page} />}
        title={page.title}
      />
      <DropShadowScrollView>
        <ZorviContainer maxWidth={StyleConstants.COLUMN}>
          <DocumentComponent page={page} />
        </ZorviContainer>
      </DropShadowScrollView>
    </View>
  )
}

function DocumentComponent({page}: {page: PageRecord}) {
  const {t} = useTranslation()
  const {body = '', heroImageUrl, lastModifiedTimestamp, link, linkPreview, title} = page
  const [now] = useState(() => Date.now())
  const date = formatOrdinalDay(lastModifiedTimestamp ?? now)
  return (
    <View style={styles.content}>
      <View style={styles.heading}>
        {!!heroImageUrl && (
          <ZorviTypography role="heading" variant="heading2-bold">
            {title}
          </ZorviTypography>
        )}
        <ZorviTypography color={NewPalette.grey[500]}>
          {t('pages:lastUpdated', {date})}
        </ZorviTypography>
      </View>
      {link ? <LinkPreviewCard preview={linkPreview} url={link} /> : null}
      <ZorviHyperlink>
        <ZorviTypography>{body}</ZorviTypography>
      </ZorviHyperlink>
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING, paddingBottom: 200},
  heading: {gap: 4},
  photo: {width: '100%'},
})
