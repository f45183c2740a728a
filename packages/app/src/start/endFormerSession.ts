/** Browsers delete the signed-in user together with the site's other data. */
export const endFormerSession = () => undefined
