import {createMarkdownParser} from '@/ui/text/markdownTree'

/** Signs that the texts of the feed use as they are. */
export const readFeedMarkdown = createMarkdownParser({
  disabled: ['backticks', 'entity', 'escape', 'fence', 'reference', 'table'],
  html: true,
  linkify: true,
})
