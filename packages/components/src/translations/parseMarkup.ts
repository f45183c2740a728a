export type MarkupNode = string | {children: MarkupNode[]; tag: string}

/** Parses tags, as in "Learn <highlight>how it works</highlight>". */
export const parseMarkup = (text: string): MarkupNode[] => {
  const root: MarkupNode[] = []
  const open = [root]
  for (const piece of text.split(/(<\/?\w+>)/)) {
    const [, slash, tag] = /^<(\/?)(\w+)>$/.exec(piece) ?? []
    if (slash) {
      open.pop()
    } else if (tag) {
      const children: MarkupNode[] = []
      open.at(-1)?.push({children, tag})
      open.push(children)
    } else if (piece) {
      open.at(-1)?.push(piece)
    }
  }
  return root
}
