import {createMarkdownParser} from '@/ui/text/markdownTree'

/** The disabled rules cover characters that feed texts use literally. */
export const readFeedMarkdown = createMarkdownParser({
  disabled: ['backticks', 'entity', 'escape', 'fence', 'reference', 'table'],
  html: true,
  linkify: true,
})
