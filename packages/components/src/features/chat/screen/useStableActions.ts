import {useLayoutEffect, useRef, useState} from 'react'

type Actions = Record<string, (...args: never[]) => unknown>

/**
 * The same functions at every drawing, which do what the latest ones do: whoever holds them is not
 * drawn again because something changed that they only look at when they are called.
 */
export const useStableActions = <Latest extends Actions>(latest: Latest): Latest => {
  const latestRef = useRef(latest)
  useLayoutEffect(() => {
    latestRef.current = latest
  })
  const [stable] = useState(
    () =>
      Object.fromEntries(
        Object.keys(latest).map(name => [
          name,
          (...args: never[]) => latestRef.current[name]?.(...args),
        ]),
      ) as Latest,
  )
  return stable
}
