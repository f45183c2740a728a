import {useLayoutEffect, useRef, useState} from 'react'

type Actions = Record<string, (...args: never[]) => unknown>

/**
 * Returns functions that keep their identity and call the latest version of each action. Components that
 * receive them don't rerender when only the actions' dependencies change.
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
