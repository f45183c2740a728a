/** There is no splash screen in browsers. */
export const preventSplashHiding = () => undefined
export const hideSplash = () => undefined
