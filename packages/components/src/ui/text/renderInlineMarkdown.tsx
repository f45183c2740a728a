import type {ReactNode} from 'react'
import {Text, type TextProps, type TextStyle} from 'react-native'
import {TextStyles} from '@/ui/look/textStyles'
import type {MarkdownNode} from './markdownTree'

const inlineStyles: Record<string, TextStyle> = {
  em: {fontStyle: 'italic'},
  link: {},
  s: {textDecorationLine: 'line-through'},
  strong: TextStyles[500],
}

const plainText = ({content, type}: MarkdownNode) => {
  if (type === 'softbreak' || type === 'hardbreak') return '\n'
  if (type === 'html_inline') return /^<br\b/i.test(content) ? '\n' : ''
  return content
}

/** Renders inline Markdown: bold, italic and strikethrough, and links with `linkProps`. */
export const renderInlineMarkdown = (nodes: MarkdownNode[], linkProps?: TextProps): ReactNode[] =>
  nodes.map((node, index) =>
    node.type in inlineStyles ? (
      <Text key={index} style={inlineStyles[node.type]} {...(node.type === 'link' && linkProps)}>
        {renderInlineMarkdown(node.children, linkProps)}
      </Text>
    ) : (
      plainText(node)
    ),
  )
