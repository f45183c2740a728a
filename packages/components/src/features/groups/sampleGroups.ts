import games from '@/assets/groupGames.jpg'
import garden from '@/assets/groupGarden.jpg'
import runners from '@/assets/groupRunners.jpg'

/** Example groups for users who don't have a group yet. */
export const sampleGroups = [
  {name: 'groupDiscovery:sampleGroups.runners', picture: runners},
  {name: 'groupDiscovery:sampleGroups.games', picture: games},
  {name: 'groupDiscovery:sampleGroups.garden', picture: garden},
] as const
