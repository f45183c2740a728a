import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import type {EventWaitlist} from '@/model/events/eventWaitlist'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type WaitlistSentence = {
  /** For cards: leaves out the explanation. */
  dense?: boolean
  userId: string
  waitlist: Partial<EventWaitlist> | null | undefined
}

const waitlistSentence = ({dense = false, userId, waitlist}: WaitlistSentence) => {
  const {
    confirmedUserIds = [],
    hasWaitlist = false,
    remainingCapacity = 0,
    waitlistUserIds = [],
  } = waitlist ?? {}
  const withAdvice = (sentence: string, advice: string) => (dense ? sentence : sentence + advice)

  if (confirmedUserIds.includes(userId)) return t('events:waitlistConfirmed')
  const position = waitlistUserIds.indexOf(userId) + 1
  if (position) {
    const sentence = t('events:waitlistYourPlace', {count: position})
    return withAdvice(sentence, t('events:waitlistUpgradeNotice'))
  }
  if (hasWaitlist && remainingCapacity === 0) {
    const count = waitlistUserIds.length
    const waiting = count ? t('events:waitlistWaiting', {count}) : ''
    return withAdvice(t('events:waitlistEventFull') + waiting, t('events:waitlistAdvice'))
  }
  if (remainingCapacity < 1 || remainingCapacity > 9) return ''
  return t('events:spotsOpen', {count: remainingCapacity})
}

/** The user's place or waitlist position, or how many places are left. */
export function WaitlistStatusMessage({
  color = NewPalette.grey[950],
  containerStyle,
  ...sentence
}: WaitlistSentence & {color?: string; containerStyle?: StyleProp<ViewStyle>}) {
  const text = waitlistSentence(sentence)
  if (!text) return null
  return (
    <View style={containerStyle}>
      <ZorviTypography
        // The other texts of a card don't scale either.
        allowFontScaling={!sentence.dense}
        color={color}
        numberOfLines={sentence.dense ? 2 : undefined}
        style={styles.text}
        variant="body2-regular"
      >
        {text}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({text: {minWidth: 0}})
