import {cloneElement, createElement, Fragment, type ReactElement, type ReactNode} from 'react'
import {type MarkupNode, parseMarkup} from './parseMarkup'
import type {TextKey, TextValues} from './textKeys'
import {useTranslation} from './useTranslation'

type TranslatedMarkupProps = {
  /** The element to render each tag with; it keeps its own style and press handler. */
  components: Record<string, ReactElement>
  i18nKey: TextKey
  values?: TextValues
}

const noValues: TextValues = {}

/**
 * Renders a translation that contains tags. Directly inside a View, the whole translation must be
 * wrapped in a tag, because React Native can't render bare strings there.
 */
export function TranslatedMarkup({components, i18nKey, values = noValues}: TranslatedMarkupProps) {
  const {i18n} = useTranslation()

  // Interpolates values after parsing the tags, so that a group name such as "A <3 B" isn't parsed.
  const interpolate = (text: string): string =>
    i18n.services.interpolator.interpolate(text, values, i18n.language, {})

  const renderNode = (node: MarkupNode): ReactNode => {
    if (typeof node === 'string') return interpolate(node)
    const element = components[node.tag] ?? <Fragment />
    return cloneElement(element, undefined, ...node.children.map(renderNode))
  }

  const text = i18n.t(i18nKey, {count: values.count, skipInterpolation: true})
  return createElement(Fragment, null, ...parseMarkup(text).map(renderNode))
}
