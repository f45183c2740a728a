import type {ReactNode} from 'react'
import {Platform, type StyleProp, StyleSheet, Text, type TextStyle} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {renderInlineMarkdown} from './renderInlineMarkdown'
import {createMarkdownParser, type MarkdownNode} from './markdownTree'
import {ZorviHyperlink} from './ZorviHyperlink'

type ZorviMarkdownProps = {
  linkStyle?: StyleProp<TextStyle>
  text: string
  textStyle?: StyleProp<TextStyle>
}

/** Disabled because users type such characters without meaning Markdown: "# 1", "- see you", "> 18". */
const parseMarkdown = createMarkdownParser({
  disabled: [
    'autolink',
    'backticks',
    'blockquote',
    'entity',
    'escape',
    'fragments_join',
    'heading',
    'hr',
    'html_block',
    'html_inline',
    'image',
    'lheading',
    'link',
    'list',
    'newline',
    'reference',
  ],
})

const renderRow = (row: MarkdownNode) =>
  row.children.map((cell, index) => (
    <Text key={index} style={cell.type === 'th' && TextStyles[500]}>
      {index > 0 && '  |  '}
      {renderInlineMarkdown(cell.children)}
    </Text>
  ))

const renderBlock = (block: MarkdownNode): ReactNode => {
  switch (block.type) {
    case 'code_block':
    case 'fence':
      return <Text style={styles.code}>{block.content.trimEnd()}</Text>
    case 'table':
      return block.children
        .flatMap(part => part.children)
        .map((row, index) => (
          <Text key={index}>
            {index > 0 && '\n'}
            {renderRow(row)}
          </Text>
        ))
    default:
      return renderInlineMarkdown(block.children)
  }
}

/** Renders the little Markdown that messages support: bold, italic and strikethrough. */
export function ZorviMarkdown({linkStyle, text, textStyle}: ZorviMarkdownProps) {
  return (
    <ZorviHyperlink linkStyle={linkStyle}>
      <Text style={[styles.text, textStyle]}>
        {parseMarkdown(text).map((block, index, blocks) => (
          <Text key={index}>
            {renderBlock(block)}
            {index < blocks.length - 1 && '\n\n'}
          </Text>
        ))}
      </Text>
    </ZorviHyperlink>
  )
}

const styles = StyleSheet.create({
  code: {fontFamily: Platform.select({default: 'monospace', ios: 'Menlo'})},
  text: {...TextStyles.body2, color: NewPalette.grey[950]},
})
