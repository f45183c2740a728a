import type {i18n} from 'i18next'
import {useCallback} from 'react'
import {useTranslation as useEngineTranslation} from 'react-i18next'
import type {TextKey, TextNamespace, TextPath, TextValues} from './textKeys'

type Translation<Key extends string> = {
  /** The i18next instance, for its `language` and `languages`. */
  i18n: i18n
  t: (key: Key, values?: TextValues) => string
}

/** Keys in the given namespace don't need its prefix: `useTranslation('polls').t('createPoll')`. */
export function useTranslation(): Translation<TextKey>
export function useTranslation<Namespace extends TextNamespace>(
  namespace: Namespace,
): Translation<TextKey | TextPath<Namespace>>
export function useTranslation(namespace?: string): Translation<string> {
  const {i18n, t} = useEngineTranslation(namespace)
  const translate = useCallback(
    (key: string, values?: TextValues) => t(key, {count: values?.count, replace: values}),
    [t],
  )
  return {i18n, t: translate}
}
