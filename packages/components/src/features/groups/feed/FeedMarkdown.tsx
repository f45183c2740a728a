import type {ReactNode} from 'react'
import {StyleSheet, type TextStyle, View} from 'react-native'
import {NewPalette} from '../../../ui/look/palette'
import {TextStyles} from '../../../ui/look/textStyles'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import type {TypographyVariantName} from '../../../ui/text/typographyVariants'
import {type MarkdownBlock, type MarkedText, parseMarkdown} from './parseMarkdown'

type FeedMarkdownProps = {
  markdown: string
  /** Makes the links inside the text pressable; where they lead is for the item to say. */
  onLinkPress?: () => void
}

const headingVariants: TypographyVariantName[] = [
  'heading1-semibold',
  'heading2-semibold',
  'title1-semibold',
  'title2-semibold',
  'body1-regular',
  'body2-regular',
]

const styleOf = ({isEmphasized, isLink, isStrong, isStruck}: MarkedText): TextStyle => ({
  ...(isEmphasized && {fontStyle: 'italic'}),
  ...(isLink && {color: NewPalette.secondary.base}),
  ...(isStrong && TextStyles[500]),
  ...(isStruck && {textDecorationLine: 'line-through'}),
})

export function FeedMarkdown({markdown, onLinkPress}: FeedMarkdownProps) {
  const drawTexts = (
    texts: MarkedText[],
    variant: TypographyVariantName = 'body2-regular',
    color?: string,
  ) => (
    <ZorviTypography color={color} variant={variant}>
      {texts.map((marked, index) => {
        const link = marked.isLink && onLinkPress && {onPress: onLinkPress, role: 'link' as const}
        return (
          <ZorviTypography
            color={color}
            key={index}
            style={styleOf(marked)}
            variant={variant}
            {...link}
          >
            {marked.text}
          </ZorviTypography>
        )
      })}
    </ZorviTypography>
  )

  const drawBlock = (block: MarkdownBlock): ReactNode => {
    switch (block.type) {
      case 'heading': {
        const color = block.level > 4 ? NewPalette.grey[500] : undefined
        return drawTexts(block.texts, headingVariants[block.level - 1], color)
      }
      case 'paragraph':
        return drawTexts(block.texts)
      case 'code':
        return (
          <ZorviTypography style={styles.apart} variant="body2-regular">
            {block.text}
          </ZorviTypography>
        )
      case 'quote':
        return <View style={styles.apart}>{drawBlocks(block.blocks)}</View>
      case 'rule':
        return <View style={styles.rule} />
      case 'list':
        return block.items.map(({blocks, mark}, index) => (
          <View key={index} style={styles.item}>
            <ZorviTypography variant="body2-regular">
              {/\d/.test(mark) ? mark : '•'}
            </ZorviTypography>
            <View style={styles.itemText}>{drawBlocks(blocks)}</View>
          </View>
        ))
    }
  }

  const drawBlocks = (blocks: MarkdownBlock[]) =>
    blocks.map((block, index) => <View key={index}>{drawBlock(block)}</View>)

  return drawBlocks(parseMarkdown(markdown))
}

const styles = StyleSheet.create({
  apart: {marginVertical: 4},
  item: {flexDirection: 'row', gap: 8},
  itemText: {flex: 1},
  rule: {backgroundColor: NewPalette.grey[200], height: 1, marginVertical: 8},
})
