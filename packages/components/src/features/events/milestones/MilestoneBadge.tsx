/*
 * Draws a star-shaped seal with two lines of text on it. The outline is computed once at module
 * load and shared by all badges, so a render only picks the fill: a gradient when reached, or gray
 * over a faint offset copy that acts as a shadow.
 */
import {useId} from 'react'
import {StyleSheet, View} from 'react-native'
import Svg, {Defs, LinearGradient, Path, Stop} from 'react-native-svg'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type MilestoneBadgeProps = {firstLine: string; hasReached?: boolean; secondLine: string}

/**
 * The side of the view, of the SVG and of its view box, so path coordinates equal layout units.
 */
const size = 90
const points = 12

/** The path of a star with rounded corners that fills the box. */
const drawSeal = () => {
  // Even corners are tips and odd ones notches, 15 degrees apart, clockwise from the top. The tips
  // lie outside the box on purpose: corner 0 is at (45, -3.7), but it is only a control point that
  // the curve doesn't reach.
  const corners = Array.from({length: 2 * points}, (_, index) => {
    const radius = index % 2 ? 35 : 48.7
    const angle = (index * Math.PI) / points
    return [size / 2 + radius * Math.sin(angle), size / 2 - radius * Math.cos(angle)]
  })
  // Each corner bends a curve that ends halfway to the next corner. The first runs from (40.47,
  // 3.75) to (49.53, 3.75) around (45, -3.7) and peaks at about y = 0.02, just inside the box. A
  // larger tip radius would be cut off.
  const curves = corners.map(([x, y], index) => {
    const [nextX, nextY] = corners[(index + 1) % corners.length]
    const end = [(x + nextX) / 2, (y + nextY) / 2]
    return [x, y, ...end].map(place => place.toFixed(2)).join(' ')
  })
  // The path starts halfway between the last corner and the first, which is also where the last
  // curve ends, so the outline closes without an extra edge.
  const [lastX, lastY] = corners[corners.length - 1]
  const start = [(lastX + corners[0][0]) / 2, (lastY + corners[0][1]) / 2]
  return `M${start.map(place => place.toFixed(2)).join(' ')}Q${curves.join(' ')}Z`
}
const seal = drawSeal()

/** A badge for a number of attended events; gray until it is reached. */
export function MilestoneBadge({firstLine, hasReached = false, secondLine}: MilestoneBadgeProps) {
  // Gradients are referenced by id, and on the web ids are shared by the whole page. A unique one
  // keeps several badges from using each other's gradient.
  const gradientId = useId()
  return (
    <View style={styles.box}>
      <Svg
        height={size}
        style={StyleSheet.absoluteFill}
        viewBox={`0 0 ${size} ${size}`}
        width={size}
      >
        {hasReached ? (
          <>
            <Defs>
              <LinearGradient
                gradientUnits="userSpaceOnUse"
                id={gradientId}
                x1="110.332"
                x2="0.191522"
                y1="39.7184"
                y2="68.9489"
              >
                <Stop offset="0" stopColor="#7237FF" />
                <Stop offset="1" stopColor="#31C783" />
              </LinearGradient>
            </Defs>
            <Path d={seal} fill={`url(#${gradientId})`} />
          </>
        ) : (
          <>
            <Path d={seal} fill="#B1B1B1" opacity={0.1} transform="translate(2, 2)" />
            <Path d={seal} fill={NewPalette.grey[200]} />
          </>
        )}
      </Svg>
      <ZorviTypography
        align="center"
        allowFontScaling={false}
        color={NewPalette.white}
        style={styles.text}
        variant="body2-medium"
      >
        {`${firstLine}\n${secondLine}`}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {...ViewStyles.Centered, flex: undefined, height: size, width: size},
  text: {lineHeight: 18},
})
