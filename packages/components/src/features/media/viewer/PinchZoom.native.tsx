import type {ReactNode} from 'react'
import {SnapbackZoom} from 'react-native-zoom-toolkit'

/** Enlarges its content while two fingers hold it; it shrinks back when they lift. */
export function PinchZoom({children, onTap}: {children: ReactNode; onTap: () => void}) {
  return (
    <SnapbackZoom minScale={1} onTap={onTap}>
      {children}
    </SnapbackZoom>
  )
}
