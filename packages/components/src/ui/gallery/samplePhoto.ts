/** An SVG placeholder photo that needs no network. `shade` is a hue. */
export const samplePhoto = (shade: number) => {
  const sky = `<rect width="90" height="90" fill="hsl(${shade} 60% 70%)"/>`
  const hills = `<path d="M0 70 30 40 50 60 65 48 90 72V90H0" fill="hsl(${shade} 45% 45%)"/>`
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="900" viewBox="0 0 90 90">${sky}${hills}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`
}
