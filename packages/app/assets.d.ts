declare module '*.png' {
  const source: number
  export default source
}

declare module '*.woff2' {
  const address: string
  export default address
}
