/** A six-digit hexadecimal colour at an opacity from 0 to 1. */
export const withOpacity = (color: string, opacity: number) => {
  const channels = [1, 3, 5].map(start => parseInt(color.slice(start, start + 2), 16))
  return `rgba(${channels.join(', ')}, ${opacity})`
}
