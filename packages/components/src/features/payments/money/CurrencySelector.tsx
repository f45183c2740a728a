import {useQueryClient} from '@tanstack/react-query'
import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {useState} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviSupportChat} from '@/model/chat/useZorviSupportChat'
import {refusalKey} from '@/model/data/calls/refusals'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import {type CommunityState, CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useIfStillOpen, useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Flag} from './Flag'

type CurrencySelectorProps = {
  communityId: string
  communityProfile: CommunityProfileRecord | null
  /** Called after the currency is saved. */
  onCurrencyChange?: (currency: string) => void
  onDismiss: () => void
  visible: boolean
}

/** In ms. Until then, the back end may still return the former currency. */
const refetchDelay = 5000

const useSaveCurrency = (communityId: string) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  return async (presentmentCurrency: string) => {
    await saveCommunityProfile(communityId, {presentmentCurrency}, logger)
    const queryKey = CommunityStateQueryKey(communityId)
    // Updates price fields immediately.
    const platformFeeFixed = CurrencyUtils.GetFixedPlatformFee(presentmentCurrency)
    queryClient.setQueryData<CommunityState | null>(
      queryKey,
      state =>
        state && {...state, payments: {...state.payments, platformFeeFixed, presentmentCurrency}},
    )
    setTimeout(() => void queryClient.invalidateQueries({queryKey}), refetchDelay)
  }
}

/** Lets a group choose the currency for its payments. Only support can change it afterwards. */
export function CurrencySelector({onDismiss, visible, ...content}: CurrencySelectorProps) {
  const {t} = useTranslation()
  // Not in the sheet, which is unmounted while the user is in the support chat.
  const [chosen, setChosen] = useState('')
  const close = () => {
    setChosen('')
    onDismiss()
  }
  return (
    <ZorviContextualMenu
      accessibilityLabel={t('memberships:chooseCurrency')}
      context="currencySelector"
      onDismiss={close}
      visible={visible}
    >
      <CurrencyChoice {...content} chosen={chosen} onDismiss={close} setChosen={setChosen} />
    </ZorviContextualMenu>
  )
}

type CurrencyChoiceProps = Omit<CurrencySelectorProps, 'visible'> & {
  chosen: string
  setChosen: (currency: string) => void
}

function CurrencyChoice({
  chosen,
  communityId,
  communityProfile,
  onCurrencyChange,
  onDismiss,
  setChosen,
}: CurrencyChoiceProps) {
  const {t} = useTranslation()
  const showSnackbar = useShowSnackbar()
  const saveCurrency = useSaveCurrency(communityId)
  const {goToSupportChat} = useZorviSupportChat()
  const [isListOpen, setIsListOpen] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  useMarkSending(isSaving)
  const closeIfOpen = useIfStillOpen(onDismiss)
  const savedCurrency = communityProfile?.presentmentCurrency ?? ''

  const askSupport = () => {
    goToSupportChat()
    onDismiss()
  }
  const save = async () => {
    setIsSaving(true)
    try {
      await saveCurrency(chosen)
      onCurrencyChange?.(chosen)
      closeIfOpen()
    } catch (error) {
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericErrorShort'), variant: 'danger'})
    }
    setIsSaving(false)
  }

  return (
    <View style={styles.sheet}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('memberships:chooseCurrency')}
      </ZorviTypography>
      <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
        {t(savedCurrency ? 'memberships:currencyHasBeenSet' : 'memberships:selectCurrency')}
        <TranslatedMarkup
          components={{
            highlight: <Text onPress={goToSupportChat} role="link" style={styles.link} />,
          }}
          i18nKey="shared:zorviSupport"
        />
      </ZorviTypography>
      {savedCurrency ? (
        <View style={[styles.currency, styles.disabled]}>
          <CurrencyName currency={savedCurrency} />
        </View>
      ) : (
        <FadingPressable
          aria-expanded={isListOpen}
          disabled={isSaving}
          onPress={() => setIsListOpen(true)}
          role="button"
          style={styles.currency}
          testID={TestId.CurrencySelector_Change}
        >
          {chosen ? (
            <CurrencyName currency={chosen} />
          ) : (
            <ZorviTypography color={NewPalette.grey[500]} style={styles.name}>
              {t('memberships:selectCurrencyPlaceholder')}
            </ZorviTypography>
          )}
          <ChevronDown color={NewPalette.grey[950]} size={24} />
        </FadingPressable>
      )}
      <NewZorviButton
        busy={isSaving}
        disabled={!savedCurrency && !chosen}
        label={t(savedCurrency ? 'userSettings:contactSupport' : 'shared:save')}
        onPress={savedCurrency ? askSupport : () => void save()}
        size="large"
        testID={TestId.CurrencySelector_Save}
        width="100%"
      />
      <ZorviListMenu
        accessibilityLabel={t('memberships:chooseCurrency')}
        items={CurrencyUtils.SupportedPresentmentCurrencies().map(currency => ({
          key: `currency-${currency}`,
          label: currency.toUpperCase(),
          left: <Flag currency={currency} />,
          onPress: () => setChosen(currency),
          testID: `currency-${currency}`,
        }))}
        onDismiss={() => setIsListOpen(false)}
        style={styles.list}
        visible={isListOpen}
      />
    </View>
  )
}

const CurrencyName = ({currency}: {currency: string}) => (
  <>
    <Flag currency={currency} />
    <ZorviTypography style={styles.name} variant="body1-medium">
      {currency.toUpperCase()}
    </ZorviTypography>
  </>
)

const styles = StyleSheet.create({
  currency: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 12,
    minHeight: 56,
    paddingHorizontal: StyleConstants.SPACING,
  },
  disabled: {backgroundColor: NewPalette.grey[100]},
  link: {...TextStyles.link},
  list: {maxHeight: 400},
  name: {flex: 1},
  sheet: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
