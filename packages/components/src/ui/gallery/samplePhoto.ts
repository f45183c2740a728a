/** A drawn picture that needs no network; its shade tells it from the others. */
export const samplePhoto = (shade: number) => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><rect width="99" height="99" fill="hsl(${shade} 60% 60%)"/></svg>`
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`
}
