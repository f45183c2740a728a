import type {ReactNode} from 'react'
import {SnapbackZoom} from 'react-native-zoom-toolkit'

/** Zooms its content during a pinch and resets it afterwards. */
export function PinchZoom({children, onTap}: {children: ReactNode; onTap: () => void}) {
  return (
    <SnapbackZoom minScale={1} onTap={onTap}>
      {children}
    </SnapbackZoom>
  )
}
