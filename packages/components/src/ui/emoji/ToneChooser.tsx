import {type ReactNode, useRef, useState} from 'react'
import {type HostInstance, Pressable, StyleSheet, View} from 'react-native'
import {applySymbolSkinTone, type ReactionTone} from '@/model/chat/reactions/skinTones'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ToneChooserProps = {
  /** Hidden while the skin tones are open. */
  children: ReactNode
  onChange: (tone: ReactionTone) => void
  tone: ReactionTone
}

const tones = ['none', 'white', 'creamWhite', 'lightBrown', 'brown', 'darkBrown'] as const

/** A hand in the chosen skin tone; opens the list of skin tones. */
export function ToneChooser({children, onChange, tone}: ToneChooserProps) {
  const {t} = useTranslation()
  const button = useRef<HostInstance>(null)
  const [isOpen, setIsOpen] = useState(false)
  return (
    <View style={styles.row}>
      {isOpen ? (
        <View accessibilityLabel={t('emoji:skinTones')} role="radiogroup" style={styles.tones}>
          {tones.map(choice => (
            <ChoicePressable
              accessibilityLabel={hand(choice)}
              isChosen={choice === tone}
              key={choice}
              onPress={() => {
                onChange(choice)
                setIsOpen(false)
                button.current?.focus()
              }}
              role="radio"
              style={[styles.tone, choice === tone && styles.chosen]}
            >
              <Hand tone={choice} />
            </ChoicePressable>
          ))}
        </View>
      ) : (
        children
      )}
      <Pressable
        accessibilityLabel={t('emoji:skinTones')}
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
        ref={button}
        role="button"
        style={styles.tone}
      >
        <Hand tone={tone} />
      </Pressable>
    </View>
  )
}

const hand = (tone: ReactionTone) => applySymbolSkinTone({symbol: '✋', tone})

function Hand({tone}: {tone: ReactionTone}) {
  return (
    <ZorviTypography allowFontScaling={false} variant="heading2-bold">
      {hand(tone)}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({
  chosen: {backgroundColor: NewPalette.grey[200]},
  row: {alignItems: 'center', flexDirection: 'row', gap: 8},
  tone: {
    alignItems: 'center',
    borderRadius: StyleConstants.LESS_ROUNDNESS,
    // The height of the search field that the tones replace.
    height: 52,
    justifyContent: 'center',
    width: 44,
  },
  tones: {flex: 1, flexDirection: 'row', justifyContent: 'space-around'},
})
