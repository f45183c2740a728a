import {useRoute} from '@react-navigation/native'
import {useQuery} from '@tanstack/react-query'
import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {
  selectActiveGroupPrimaryESignatureId,
  selectESignatures,
  selectIsActiveGroupSignatureKnown,
} from '@/model/content/waivers/waiverSelectors'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {useMaybeUpdateActiveCommunity} from '@/model/groups/useMaybeUpdateActiveCommunity'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {createDateFormat} from '@/model/time/dateFormats'
import {useTranslation} from '@/translations/useTranslation'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const formatDay = createDateFormat({day: 'numeric', month: 'short', year: 'numeric'})

/** The waiver that the user has signed for a group, with its text at that time. */
export function WaiverViewScreen() {
  const {communityId} = useRoute<RouteOf<'WaiverViewScreen'>>().params
  const {t} = useTranslation()
  if (useMaybeUpdateActiveCommunity(communityId)) return <LoadingScreen />
  return (
    <TitledScreen title={t('shared:waiver')}>
      <DropShadowScrollView contentContainerStyle={styles.content}>
        <ESignatureView />
      </DropShadowScrollView>
    </TitledScreen>
  )
}

export function ESignatureView() {
  const dispatch = useAppDispatch()
  const {t} = useTranslation()
  const signatureId = useSelector(selectActiveGroupPrimaryESignatureId)
  const isLoaded = useSelector(selectIsActiveGroupSignatureKnown)
  const signature = useSelector(selectESignatures)[signatureId]
  const {isError, isFetching, refetch} = useQuery({
    enabled: signatureId !== '' && !signature,
    networkMode: 'always',
    queryFn: async () => {
      await dispatch(WaiversFirebase.LoadESignature(signatureId))
      return true
    },
    queryKey: ['eSignature', signatureId],
    retry: false,
  })
  if (!signatureId && isLoaded) {
    return <ZorviTypography>{t('waiverCollections:notSigned')}</ZorviTypography>
  }
  if (!signature) {
    return isError ? (
      <RetryNote isBusy={isFetching} onRetry={() => void refetch()} />
    ) : (
      <LoadingScreen />
    )
  }
  const signedOn = formatDay(signature.timestampCreated ?? 0)
  return (
    <>
      <ZorviTypography variant="body1-semibold">
        {t('waiverCollections:signedOn', {date: signedOn})}
      </ZorviTypography>
      <ZorviTypography>{signature.document?.body}</ZorviTypography>
    </>
  )
}

const styles = StyleSheet.create({
  content: {
    alignSelf: 'center',
    gap: StyleConstants.SPACING,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
})
