import {type ReactNode, useState} from 'react'
import {type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import type {AnalyticsEventName} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'

type TutorialButton = {label: string; onPress?: () => void; style?: 'primary'}

type InAppTutorialProps = {
  buttons?: readonly TutorialButton[]
  containerStyle?: StyleProp<ViewStyle>
  text: ReactNode
  title?: string
  /** Name of both the analytics event and the counter for the dismissal. */
  tutorialId?: AnalyticsEventName
  visible?: boolean
}

const noButtons: readonly TutorialButton[] = []

export function InAppTutorial({
  buttons = noButtons,
  containerStyle,
  text,
  title,
  tutorialId,
  visible = false,
}: InAppTutorialProps) {
  const {E2E_TEST_MODE} = useZorviConfig()
  const dispatch = useAppDispatch()
  const logging = useLoggingService()
  const [isShown, setIsShown] = useState(visible)
  const [lastVisible, setLastVisible] = useState(visible)
  if (visible !== lastVisible) {
    setLastVisible(visible)
    setIsShown(visible)
  }
  if (!isShown || E2E_TEST_MODE) return null

  const dismiss = () => {
    if (tutorialId) {
      void dispatch(IncrementUserInteraction(tutorialId))
      logging.logEvent(tutorialId)
    }
    setIsShown(false)
  }
  const shownButtons: readonly TutorialButton[] =
    buttons.length === 0 && tutorialId ? [{label: t('shared:dismissTip')}] : buttons

  return (
    <View style={[styles.card, containerStyle]}>
      {title ? <Text style={styles.title}>{title}</Text> : null}
      <Text style={styles.text}>{text}</Text>
      {shownButtons.length > 0 && (
        <View style={styles.buttons}>
          {shownButtons.map((button, position) => (
            <FadingPressable
              key={button.label}
              onPress={() => {
                dismiss()
                button.onPress?.()
              }}
              role="button"
              style={[styles.button, position > 0 && styles.laterButton]}
            >
              <Text
                numberOfLines={1}
                style={[styles.label, button.style === 'primary' && styles.primaryLabel]}
              >
                {button.label}
              </Text>
            </FadingPressable>
          ))}
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  // Longer labels get more space.
  button: {
    alignItems: 'center',
    flexGrow: 1,
    flexShrink: 1,
    justifyContent: 'center',
    paddingHorizontal: 8,
  },
  buttons: {
    alignSelf: 'stretch',
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    flexDirection: 'row',
    height: 40,
  },
  card: {
    alignItems: 'center',
    backgroundColor: NewPalette.primary.lightest,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
  },
  label: {...TextStyles.body1, ...TextStyles.bold},
  laterButton: {borderLeftColor: NewPalette.grey[200], borderLeftWidth: 1},
  primaryLabel: {color: NewPalette.primary.base},
  text: {...TextStyles.body1, padding: StyleConstants.SPACING, textAlign: 'center'},
  title: {...TextStyles.body1, ...TextStyles.bold, marginTop: 8, textAlign: 'center'},
})
