/** The build variants of the app. */
export const BuildVariant = {ALPHA: 0, BETA: 1, DEMO: 2, E2E: 3, PRODUCTION: 4} as const
export type BuildVariant = (typeof BuildVariant)[keyof typeof BuildVariant]

const variantTexts = new Map<number, string>([
  [BuildVariant.ALPHA, 'alpha'],
  [BuildVariant.BETA, 'beta'],
  [BuildVariant.DEMO, 'demo'],
  [BuildVariant.E2E, 'e2e'],
  [BuildVariant.PRODUCTION, 'prod'],
])

export const BuildVariantToString = (variant: number) => variantTexts.get(variant)

export const ResolveBuildVariant = (text?: string): BuildVariant => {
  switch (text) {
    case 'alpha':
      return BuildVariant.ALPHA
    case 'beta':
      return BuildVariant.BETA
    case 'demo':
      return BuildVariant.DEMO
    case 'e2e':
      return BuildVariant.E2E
    default:
      return BuildVariant.PRODUCTION
  }
}
