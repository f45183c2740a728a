declare module '*.ttf' {
  /** the bundler's name of the file */
  const font: number | string
  export default font
}
