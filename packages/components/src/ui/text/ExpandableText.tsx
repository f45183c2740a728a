import {useState} from 'react'
import {type StyleProp, StyleSheet, type TextStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {truncateText} from './truncateText'
import type {TypographyVariantName} from './typographyVariants'
import {useTextLines} from './useTextLines'
import {ZorviHyperlink} from './ZorviHyperlink'
import {ZorviTypography} from './ZorviTypography'

type ExpandableTextProps = {
  children: string
  color?: string
  linkTextVariant?: TypographyVariantName
  /** 0: no limit. */
  numberOfLines?: number
  style?: StyleProp<TextStyle>
  variant?: TypographyVariantName
}

/** A long text that is cut after some lines and can be expanded. */
export function ExpandableText({
  children,
  color = NewPalette.grey[950],
  linkTextVariant = 'body1-medium',
  numberOfLines = 0,
  style,
  variant = 'body1-regular',
}: ExpandableTextProps) {
  const {t} = useTranslation()
  const [isExpanded, setIsExpanded] = useState(false)
  const [measured, setMeasured] = useState<{lines: string[]; text: string}>()
  const isMeasured = measured?.text === children

  // After the first measurement, `onLines` receives the lines of the shortened text.
  const lineProps = useTextLines(children, lines => {
    if (!isMeasured) setMeasured({lines, text: children})
  })

  const toggleLength = t('shared:readMore').length + (variant.startsWith('body1') ? 8 : 4)
  const shortText = isMeasured
    ? truncateText(measured.lines, {numberOfLines, toggleLength})
    : undefined

  return (
    <ZorviHyperlink fullText={children}>
      <ZorviTypography {...lineProps} color={color} style={[styles.text, style]} variant={variant}>
        {isExpanded ? children : (shortText ?? children)}
        {shortText !== undefined && (
          <>
            {' '}
            <ZorviTypography
              color={NewPalette.secondary.base}
              onPress={() => setIsExpanded(!isExpanded)}
              variant={linkTextVariant}
            >
              {t(isExpanded ? 'shared:readLess' : 'shared:readMore')}
            </ZorviTypography>
          </>
        )}
      </ZorviTypography>
    </ZorviHyperlink>
  )
}

const styles = StyleSheet.create({text: {flexShrink: 1, width: '100%'}})
