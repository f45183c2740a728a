import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {linkedId} from '@/model/navigation/links/pathSegments'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {NewPalette} from '@/ui/look/palette'
import {CommunityPhotoAlbumScreen} from './albums/CommunityPhotoAlbumScreen'
import {SelectableAlbumScreen} from './albums/SelectableAlbumScreen'
import {EventMediaAlbumScreen} from './mediaAlbum/EventMediaAlbumScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      CommunityPhotoAlbumScreen: {albumId: string}
      EventMediaAlbumScreen: {communityId?: string; eventId: string}
      PublicEventMediaAlbumScreen: {communityId?: string; eventId: string}
      SelectableAlbumScreen: {albumId: string; mode: string; targetAlbumId?: string}
    }
  }
}

export const mediaScreens = {
  CommunityPhotoAlbumScreen: {
    component: () => CommunityPhotoAlbumScreen,
    links: [
      link('GroupSettingsStack', Routes.GroupSettings_Album),
      link('GroupSettingsStack', Routes.Content_Album),
    ],
    options: {contentStyle: {backgroundColor: NewPalette.fg}},
    stacks: ['GroupSettingsStack'],
  },
  EventMediaAlbumScreen: {
    component: () => EventMediaAlbumScreen,
    links: [link('EventsStack', Routes.Event_MediaAlbum)],
    stacks: ['EventsStack'],
  },
  PublicEventMediaAlbumScreen: {
    component: () => EventMediaAlbumScreen,
    links: [link('DiscoveryStack', Routes.Event_MediaAlbum_PersonalEvent)],
    stacks: ['everywhere'],
  },
  SelectableAlbumScreen: {
    component: () => SelectableAlbumScreen,
    links: [
      link('GroupSettingsStack', '/groupSettings/:communityId/album/:albumId/:mode'),
      link('GroupSettingsStack', '/content/:communityId/album/:albumId/:mode'),
    ],
    query: {targetAlbumId: linkedId},
    stacks: ['GroupSettingsStack'],
  },
} satisfies ScreenTable
