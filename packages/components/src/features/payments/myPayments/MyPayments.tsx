import {useIsFocused} from '@react-navigation/native'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import {use, useEffect} from 'react'
import {SectionList, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {IncrementUserImpression} from '@/model/analytics/counters'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {IncompletePaymentRecord, PaymentRecord} from '@/model/payments/paymentRecords'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import {selectIncompletePayments, selectUserPayments} from '@/model/payments/stripeSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {KeyboardAwareScrollView} from '@/ui/keyboard/keyboardViews'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AddPaymentMethodForm} from '../card/AddPaymentMethodForm'
import {StripeElementsProvider} from '../card/StripeElementsProvider'
import {StripeSetupIntent} from '../card/StripeSetupIntent'
import {
  IncompletePaymentContext,
  IncompletePaymentContextProvider,
} from './IncompletePaymentContext'
import {IncompletePaymentRow, PaidPaymentRow} from './PaymentRow'
import {sortPayments} from './paymentRows'

/** The user's card, incomplete payments and payment history, for all groups. */
export function MyPayments() {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    dispatch(StripeFirebase.UserPaymentsListener(userId))
    dispatch(StripeFirebase.IncompletePaymentsListener(userId))
    void dispatch(IncrementUserImpression('MyPaymentsScreen'))
  }, [dispatch, userId])
  return (
    <IncompletePaymentContextProvider>
      <PureMyPayments
        incompletePayments={useSelector(selectIncompletePayments)}
        paymentHistory={useSelector(selectUserPayments)}
      />
    </IncompletePaymentContextProvider>
  )
}

type PureMyPaymentsProps = {
  incompletePayments: Record<string, IncompletePaymentRecord> | null
  paymentHistory: Record<string, PaymentRecord> | null
}

export function PureMyPayments({incompletePayments, paymentHistory}: PureMyPaymentsProps) {
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const sections = [
    {
      Row: IncompletePaymentRow,
      data: sortPayments(incompletePayments),
      id: 'incomplete',
      title: t('payments:incompletePayments'),
    },
    {
      Row: PaidPaymentRow,
      data: sortPayments<PaymentRecord>(paymentHistory),
      id: 'history',
      title: t('payments:history'),
    },
  ].filter(({data}) => data.length > 0)
  return (
    <StripeElementsProvider>
      <SectionList<PaymentRecord, (typeof sections)[number]>
        ListHeaderComponent={CardOnFile}
        contentContainerStyle={[styles.list, {paddingBottom: StyleConstants.SPACING + bottom}]}
        keyExtractor={({id = ''}) => id}
        keyboardShouldPersistTaps="handled"
        renderItem={({index, item, section: {Row}}) => <Row payment={item} position={index + 1} />}
        // Keeps the card form above the keyboard.
        renderScrollComponent={scrollProps => (
          <KeyboardAwareScrollView {...scrollProps} hasBottomBar keyboardOffset={120} />
        )}
        renderSectionHeader={({section}) => (
          <SectionHeader count={section.data.length} title={section.title} />
        )}
        sections={sections}
        stickySectionHeadersEnabled={false}
      />
      <SuccessToast />
    </StripeElementsProvider>
  )
}

/** The form is mounted only on the focused screen: card forms share their data, and clear it on unmount. */
function CardOnFile() {
  const isFocused = useIsFocused()
  const {t} = useTranslation()
  return (
    <View style={styles.card}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('payments:paymentMethod')}
      </ZorviTypography>
      {isFocused && (
        <StripeSetupIntent>
          <AddPaymentMethodForm context="myPayments" saveButton />
        </StripeSetupIntent>
      )}
    </View>
  )
}

function SectionHeader({count, title}: {count: number; title: string}) {
  const {t} = useTranslation()
  const isNarrow = useWindowDimensions().width < StyleConstants.BREAKPOINT_XS
  return (
    <>
      {isNarrow ? <HorizontalSeparator /> : <Spacer />}
      <ZorviTypography role="heading" style={styles.sectionTitle} variant="title2-semibold">
        {t('shared:labelWithCount', {label: title, number: count})}
      </ZorviTypography>
    </>
  )
}

function SuccessToast() {
  const {t} = useTranslation()
  const [{uiState}, setState] = use(IncompletePaymentContext)
  return (
    <FullScreenToast
      Icon={CircleCheck}
      autoDismiss={false}
      onDismiss={() => setState({uiState: 'hidden'})}
      testID={TestId.IncompletePayments_PaymentSuccess}
      text={t('payments:successMessage')}
      visible={uiState === 'paymentSuccess'}
    />
  )
}

const styles = StyleSheet.create({
  card: {gap: StyleConstants.SPACING, paddingBottom: 8},
  list: {padding: StyleConstants.SPACING},
  sectionTitle: {paddingVertical: StyleConstants.SPACING},
})
