import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {renderInlineMarkdown} from '@/ui/text/renderInlineMarkdown'
import type {MarkdownNode} from '@/ui/text/markdownTree'
import type {TypographyVariantName} from '@/ui/text/typographyVariants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {readFeedMarkdown} from './readFeedMarkdown'

type FeedMarkdownProps = {
  markdown: string
  /** Makes the links in the text pressable. All call this handler instead of opening their own URL. */
  onLinkPress?: () => void
}

const headingVariants: Record<string, TypographyVariantName> = {
  h1: 'heading1-semibold',
  h2: 'heading2-semibold',
  h3: 'title1-semibold',
  h4: 'title2-semibold',
  h5: 'body1-regular',
  h6: 'body2-regular',
}

/** Unclosed elements extend to the end of the text (`|$`), which also avoids quadratic time. */
const stripTags = (html: string) =>
  html
    .replace(/<(script|style)\b[^]*?(?:<\/\1\s*>|$)|<!--[^]*?(?:-->|$)/gi, '')
    .replace(/<br\b[^<>]*>/gi, '\n')
    .replace(/<\/?[a-z][^<>]*>/gi, '')
    .trim()

export function FeedMarkdown({markdown, onLinkPress}: FeedMarkdownProps) {
  const linkProps = {
    style: {color: NewPalette.secondary.base},
    ...(onLinkPress && {onPress: onLinkPress, role: 'link' as const}),
  }

  const renderBlock = ({children, content, count, tag, type}: MarkdownNode): ReactNode => {
    switch (type) {
      case 'heading':
        return (
          <ZorviTypography
            color={tag > 'h4' ? NewPalette.grey[500] : undefined}
            variant={headingVariants[tag]}
          >
            {renderInlineMarkdown(children, linkProps)}
          </ZorviTypography>
        )
      case 'code_block':
        return (
          <ZorviTypography style={styles.indented} variant="body2-regular">
            {content.trimEnd()}
          </ZorviTypography>
        )
      case 'html_block':
        return <ZorviTypography variant="body2-regular">{stripTags(content)}</ZorviTypography>
      case 'blockquote':
        return <View style={styles.indented}>{renderBlocks(children)}</View>
      case 'hr':
        return <View style={styles.rule} />
      case 'bullet_list':
      case 'ordered_list':
        return renderBlocks(children)
      case 'list_item':
        return (
          <View style={styles.item}>
            <ZorviTypography variant="body2-regular">{count ?? '•'}</ZorviTypography>
            <View style={styles.itemText}>{renderBlocks(children)}</View>
          </View>
        )
      default:
        return (
          <ZorviTypography variant="body2-regular">
            {renderInlineMarkdown(children, linkProps)}
          </ZorviTypography>
        )
    }
  }

  const renderBlocks = (blocks: MarkdownNode[]) =>
    blocks.map((block, index) => <View key={index}>{renderBlock(block)}</View>)

  return renderBlocks(readFeedMarkdown(markdown))
}

const styles = StyleSheet.create({
  indented: {marginVertical: 4},
  item: {flexDirection: 'row', gap: 8},
  itemText: {flex: 1},
  rule: {backgroundColor: NewPalette.grey[200], height: 1, marginVertical: 8},
})
