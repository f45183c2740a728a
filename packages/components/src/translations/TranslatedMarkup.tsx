import {cloneElement, createElement, Fragment, type ReactElement, type ReactNode} from 'react'
import {type MarkupNode, parseMarkup} from './parseMarkup'
import type {TextKey, TextValues} from './textKeys'
import {useTranslation} from './useTranslation'

type TranslatedMarkupProps = {
  /** The element that draws each tag's stretch; it keeps its own style and press action. */
  components: Record<string, ReactElement>
  i18nKey: TextKey
  values?: TextValues
}

const noValues: TextValues = {}

/** Draws a text that holds tags. Inside a view, use one whose text is wrapped whole in a tag. */
export function TranslatedMarkup({components, i18nKey, values = noValues}: TranslatedMarkupProps) {
  const {i18n} = useTranslation()

  // Values are filled in after the tags are read, so that a group named "A <3 B" stays as it is.
  const fillIn = (text: string): string =>
    i18n.services.interpolator.interpolate(text, values, i18n.language, {})

  const draw = (node: MarkupNode): ReactNode => {
    if (typeof node === 'string') return fillIn(node)
    const element = components[node.tag] ?? <Fragment />
    return cloneElement(element, undefined, ...node.children.map(draw))
  }

  const text = i18n.t(i18nKey, {count: values.count, skipInterpolation: true})
  return createElement(Fragment, null, ...parseMarkup(text).map(draw))
}
