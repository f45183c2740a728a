/** Converts a colour like "#1a2b3c" to rgba; `opacity` is from 0 to 1. */
export const withOpacity = (color: string, opacity: number) => {
  const channels = [1, 3, 5].map(start => parseInt(color.slice(start, start + 2), 16))
  return `rgba(${channels.join(', ')}, ${opacity})`
}
